// A colleague's style is reckoned here, too: only then does everything find back to where it was, whoever changes it next.
import { makeTransaction, showTransaction } from "app/documents/entities/core";
import { blocksIn, slideIn } from "app/editor/operations/edit";
import { endWithOthers } from "app/editor/operations/known-rooms";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { withOthersRoom } from "app/editor/operations/others-room";
import { providePlacesInStyle } from "app/editor/operations/places-in-style";
import { leaving } from "app/editor/operations/text";
import { rememberEnds } from "app/editor/operations/text-ends";
import type { AppState } from "app/state";
import { type Refitted, refitted } from "app/text/styles/restyle";
import { indexBy } from "lib/collections";
import type { Entity, EntityMap, SlideId } from "model/types";
import { regEventFx } from "store/events";

/** Of the slide. Letters may be measured a little differently elsewhere. */
const TOLERANCE = 0.003;

const topOf = (entity: Entity | undefined) =>
  entity?.kind === "block" || entity?.kind === "group" ? entity.frame.yStart : undefined;

/** The slide as it was, in the style that it has `after`. */
function restyled(db: AppState, before: EntityMap, after: EntityMap, id: SlideId): Refitted | undefined {
  const [slide, now] = [before[id], after[id]];
  if (!db.document || slide?.kind !== "slide" || now?.kind !== "slide") return undefined;
  const was = { ...db, document: { ...db.document, entities: before } };
  const style = after[now.theme ?? ""];
  const put = makeTransaction(was, { putEntities: [...(style ? [style] : []), { ...slide, theme: now.theme }] });
  return put && refitted(was, showTransaction(was, put), id);
}

providePlacesInStyle((db, before, after, id) => restyled(db, before, after, id)?.entities);

function restyledAsHere(db: AppState, before: EntityMap, after: EntityMap, id: SlideId): AppState | undefined {
  const now = db.document && slideIn({ ...db.document, entities: after }, id);
  const done = restyled(db, before, after, id);
  if (!now || !done) return undefined;
  const fitted = indexBy(done.entities, (entity) => entity.id);
  const isAsHere = ({ id: child }: { readonly id: string }) =>
    Math.abs((topOf(fitted[child] ?? before[child]) ?? 0) - (topOf(after[child]) ?? 0)) < TOLERANCE;
  if (!now.children.every(isAsHere)) return undefined;
  const was = db.document && slideIn({ ...db.document, entities: before }, id);
  if (was) rememberSizes(was, blocksIn(now.children));
  const reckoned = slideIn({ ...db.document, entities: { ...before, ...fitted } }, id);
  if (done.resting && reckoned) endWithOthers(now, done.resting, reckoned.children);
  const arranged = done.resting ? leaving(db, now, done.resting) : db;
  return rememberEnds(arranged, done.slide, done.changed);
}

// Slide by slide, so that nobody who is writing has to wait for a whole presentation.
regEventFx("styles/others-restyled", ({ db }, before, after, [id, ...others]) => {
  if (!id) return undefined;
  const next = { ms: 0, dispatch: ["styles/others-restyled", before, after, others] } as const;
  return {
    db: restyledAsHere(db, before, after, id) ?? withOthersRoom(db, before, after, id),
    "dispatch-later": others.length > 0 ? [next] : undefined,
  };
});
