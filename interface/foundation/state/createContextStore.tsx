import {
  createContext,
  useContext,
  useState,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
} from "react"

interface ProviderProps<Value> {
  /** What the state starts from; a later one changes nothing. */
  value?: Value
  children: ReactNode
}

/**
 * A state shared below its provider: the hook that reads it, the provider, and the hook that gives its setter. Outside any
 * provider the initial value is read, and nothing can change it.
 */
export function createContextStore<Value>(initial: Value) {
  const ValueContext = createContext(initial)
  const SetterContext = createContext<Dispatch<SetStateAction<Value>>>(() =>
    console.warn("A context store was changed outside its provider."),
  )

  function Provider({ value: start, children }: ProviderProps<Value>) {
    const [value, setValue] = useState<Value>(() => start ?? structuredClone(initial))
    return (
      <SetterContext value={setValue}>
        <ValueContext value={value}>{children}</ValueContext>
      </SetterContext>
    )
  }

  return [() => useContext(ValueContext), Provider, () => useContext(SetterContext)] as const
}
