import type { Backend } from "backend/context";
import type { Migration } from "backend/database/migrations";
import type { Happenings } from "backend/happenings";
import type { Endpoint } from "backend/http/endpoint";
import type { Route, SocketRoute } from "backend/http/route";
import type { Job } from "backend/jobs";

/** One area of the backend, with all that it adds. Every feature is listed in "backend/features". */
export interface Feature {
  readonly migrations?: readonly Migration[];
  readonly endpoints?: readonly Endpoint[];
  /** Pages and other plain HTTP at the application's address. */
  readonly routes?: readonly Route[];
  /** Plain HTTP at the address of people's files. */
  readonly fileRoutes?: readonly Route[];
  readonly sockets?: readonly SocketRoute[];
  readonly jobs?: readonly Job<never>[];
  readonly on?: { readonly [Name in keyof Happenings]?: (backend: Backend, happening: Happenings[Name]) => void };
  /** For `ostrel-backend`. They run inside the backend that is running, if there is one. */
  readonly commands?: readonly Command[];
  /** Before the first request. */
  start?(backend: Backend): void | Promise<void>;
  stop?(backend: Backend): void | Promise<void>;
}

export interface Command {
  readonly name: string;
  /** What its one argument is called in the help text. */
  readonly argument: string;
  readonly description: string;
  /** Gives the line to print; a `Refusal` makes the command fail with its message. */
  run(backend: Backend, argument: string): string | Promise<string>;
}
