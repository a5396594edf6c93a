import type { dictionary } from "./french/dictionary.ts"

declare module "i18next" {
  /** A key that no dictionary holds is a type error, and so is a placeholder without its value. */
  interface CustomTypeOptions {
    resources: { translation: typeof dictionary }
  }
}
