// What other people's windows say of themselves. A key that is malformed or unknown is left out.
import type { DocumentPresence, SlidePresence } from "api/realtime";
import { isPlainObject } from "lib/equal";
import type { Entity } from "model/types";
import * as z from "zod/mini";

/**
 * `optional` lets a key be absent and `catch` turns a failed value into undefined, so one bad key
 * does not reject its neighbours.
 */
const maybe = <Schema extends z.ZodMiniType>(schema: Schema) => z.catch(z.optional(schema), undefined);
const ids = z.array(z.string());
const n = z.number();
/**
 * Only `id` and `kind` are checked; other fields pass through as sent and must be narrowed before
 * use, as `draggedByOthers` does.
 */
const entity = z.custom<Entity>(
  (value) => isPlainObject(value) && typeof value.id === "string" && typeof value.kind === "string",
);

/**
 * `eventId` and `data` are not wrapped in `maybe`, so a message lacking either fails as a whole.
 */
const presenceChange = z.object({
  eventId: n,
  data: z.object({
    slideId: maybe(z.string()),
    timestamp: maybe(n),
    live: maybe(z.boolean()),
    leadingSince: maybe(n),
    talkOf: maybe(z.string()),
    blockSelection: maybe(ids),
    groupSelection: maybe(ids),
    typing: maybe(z.boolean()),
    cell: maybe(z.tuple([n, n])),
    cursor: maybe(z.tuple([n, n])),
    viewport: maybe(z.object({ documentId: z.string(), slideId: z.string(), viewport: z.tuple([n, n, n, n]) })),
    transient: maybe(z.record(z.string(), entity)),
  }),
});

export function readPresenceChange(
  value: unknown,
): { readonly eventId: number; readonly data: DocumentPresence & SlidePresence } | undefined {
  // `safeParse` does not throw; on failure `data` is undefined.
  return presenceChange.safeParse(value).data;
}
