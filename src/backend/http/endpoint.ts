import type { Answer, Endpoints, GetPath, Path } from "api/endpoints";
import type { Backend } from "backend/context";
import type { Person } from "backend/people/people";
import type { Editor } from "backend/workspaces/members";
import type { z } from "zod";

export type Params<Called extends Path> = Endpoints[Called]["params"];

/** Whoever calls, as far as they are known. */
export interface Visitor {
  /** The identity provider's name for the token's holder. */
  readonly sub?: string;
  readonly person?: Person;
  /** What `editorId` names, proved to be the person's own: their personal editor, or a membership that may have ended. */
  readonly editor?: Editor;
  readonly remoteAddress: string;
  readonly userAgent: string;
}

export type Caller<Checked = unknown> = Visitor & { readonly person: Person } & (Checked extends { editorId: string }
    ? { readonly editor: Editor }
    : unknown);

type Definition<Called extends Path, Checked, Who> = {
  readonly path: Called;
  /** Keys that it doesn't name are dropped, unless it is a loose object. */
  readonly params: z.ZodType<Checked>;
  /** Of the request; 2 MB when not given. */
  readonly maxBytes?: number;
  /** One database transaction, up to its first wait. Throw a `Refusal` to turn the request down. */
  handle(backend: Backend, params: Checked, caller: Who): Answer<Called> | Promise<Answer<Called>>;
} & (Called extends GetPath ? { readonly method: "GET" } : unknown);

export interface Endpoint {
  readonly path: Path;
  readonly method?: "GET";
  readonly isPublic: boolean;
  readonly params: z.ZodType<unknown>;
  readonly maxBytes?: number;
  handle(backend: Backend, params: unknown, caller: Visitor): unknown;
}

/** For a signed-in person. An `editorId` or `userId` among the params is theirs by the time `handle` runs. */
export function endpoint<Called extends Path, Checked extends Params<Called>>(
  definition: Definition<Called, Checked, Caller<Checked>>,
): Endpoint {
  return { ...definition, isPublic: false };
}

/** Also answers without a token; `editorId` and `userId` then prove nothing. */
export function publicEndpoint<Called extends Path, Checked extends Params<Called>>(
  definition: Definition<Called, Checked, Visitor>,
): Endpoint {
  return { ...definition, isPublic: true };
}
