import type { ZodType } from "zod"
import type { MesDroits, Permission } from "#common/rights/rights.ts"
import type { User } from "#backend/identity/user.ts"
import type { Project } from "#backend/projects/projectTable.ts"
import type { Services } from "#backend/services.ts"
import type { Records } from "#backend/storage/records.ts"
import type { RecordTable, Stored } from "#backend/storage/recordTable.ts"

/** What a route's answer is made from. Everything in it has been checked: the user, the rights and the shapes. */
export interface Call<
  Path extends string = string,
  Body = unknown,
  Query = unknown,
  Owner extends object = object,
> extends Services {
  user: User
  params: Record<ParametersOf<Path>, string>
  query: Query
  body: Body
  /** The records of the user's firm. */
  records: Records
  /** The record that the address is about, for a route with an `owner`. */
  owner: Stored<Owner>
  /** The project that the call is about, where the address, the owner or `project` names one. */
  project: Stored<Project>
  rightsOn(project: Stored<Project>): MesDroits
  request: Request
}

type ParametersOf<Path extends string> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | ParametersOf<Rest>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never

/** What to send as JSON, nothing for `{ok: true}`, or a whole response. */
export type Answer = void | Response | (object & { then?: never })

interface Declaration<Path extends string, Body, Query, Owner extends object> {
  /** The JSON or form fields that the call must carry; see `bodyFields.ts` for files. */
  body?: ZodType<Body>
  query?: ZodType<Query>
  /**
   * The table of the record that the address names: `reserve` for `…/:reserve…`. It is found in the project and in the
   * parent that the address names too, and the call is about its project.
   */
  owner?: RecordTable<Owner>
  /** Tells the project where neither the address nor an owner does; `null`: the call is about no project. */
  project?: null | ((call: Call<Path, Body, Query, Owner>) => string | null | undefined)
  /** For a call that changes nothing although it is no GET. */
  onlyReads?: true
  /** A sensitive gesture, allowed apart from the level of the module. */
  permission?: Permission
  /** The largest body accepted, in bytes. */
  maxBytes?: number
}

interface AtOnce<Path extends string, Body, Query, Owner extends object> extends Declaration<
  Path,
  Body,
  Query,
  Owner
> {
  /** Runs in one transaction: a refusal or an error undoes all that it wrote. */
  answer(call: Call<Path, Body, Query, Owner>): Answer
}

interface Later<Path extends string, Body, Query, Owner extends object> extends Declaration<
  Path,
  Body,
  Query,
  Owner
> {
  /**
   * For what must wait for something. Its writes hold one by one, but for those of the function that it may return: that
   * one ends the work as `answer` does, in one transaction.
   */
  answerLater(call: Call<Path, Body, Query, Owner>): Promise<Answer | (() => Answer)>
}

export type Method = "GET" | "POST" | "PUT" | "PATCH" | "DELETE"

export interface Route extends Declaration<string, unknown, unknown, object> {
  method: Method
  path: string
  answer?(call: Call): Answer
  answerLater?(call: Call): Promise<Answer | (() => Answer)>
}

function declare(method: Method) {
  return <const Path extends string, Body = undefined, Query = undefined, Owner extends object = never>(
    path: Path,
    route: AtOnce<Path, Body, Query, Owner> | Later<Path, Body, Query, Owner>,
  ): Route => ({ ...(route as unknown as Route), method, path })
}

export const get = declare("GET")
export const post = declare("POST")
export const put = declare("PUT")
export const patch = declare("PATCH")
export const remove = declare("DELETE")
