import { makeTransaction, showTransaction } from "app/documents/entities/core";
import { withoutFirstWords } from "app/documents/undo/first-words";
import { withFreedSteps } from "app/documents/undo/freed-steps";
import { formatsIn, historyOf, shiftHistory } from "app/documents/undo/history";
import { inOrder, withFormerOrders } from "app/documents/undo/list-places";
import { bringsBack, freeOps, isGone, isOnGoneWords, missingSlide, openSlides } from "app/documents/undo/obstacles";
import { refusal } from "app/documents/undo/refusal";
import type { TransactionEntry } from "app/documents/undo/types";
import { editorState } from "app/editor/db";
import { skipRedo, skipUndo, slideDeletionEvents } from "app/editor/operations/core";
import { storedSlide } from "app/editor/operations/edit";
import { withSizesOfNow } from "app/editor/operations/letter-sizes";
import { carriedBack, movesBeside, raisedBeside, returnedBeside } from "app/editor/operations/moves-beside";
import { misfits, refitted } from "app/editor/operations/refit";
import { restyledBy, withRoomAnew } from "app/editor/operations/room-anew";
import { addTitleRename } from "app/editor/operations/text";
import { pageContext } from "app/frame/page/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import { styleDraft } from "app/text/styles/db";
import { inkedEntities } from "app/text/styles/inks-of-place";
import { withoutDetour } from "app/text/writing/steps";
import { Draft, isSameValue } from "model/entities/apply";
import { invertMeta, invertOps, isDeletion, isInsertion } from "model/entities/inverse";
import { buildTransaction } from "model/entities/transactions";
import type { Entity, EntityMap, Op, SlideId, Transaction, TransactionMeta } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

/** None while a style is edited: what was undone then could not be seen. */
const openHistory = (db: AppState) => (db.document && !styleDraft(db) ? historyOf(db, db.document.id) : undefined);
const goTo = (slideId: SlideId): AppEvent => ["editor/go-to-slide", slideId];
const restoreContext = ({ context }: TransactionEntry): AppEvent => ["editor/restore-context", context];

type Follow = (after: AppState, ops: readonly Op[]) => readonly Entity[];

/** The ops, and those that put what follows from them among what others have changed since. */
function followed(db: AppState, step: TransactionEntry, ops: readonly Op[], follow: Follow): readonly Op[] {
  if (ops.length === 0) return ops;
  const after = showTransaction(db, { ...step, ops });
  return [...ops, ...(makeTransaction(after, { putEntities: follow(after, ops) })?.ops ?? [])];
}

/** A blank may have stayed behind words that have gone. */
const withoutLastBlanks = (html: unknown) => String(html ?? "").replace(/ +(?=<\/p>)/g, "");

/** Where a text is as it was before the step, its words come back as they were, whatever others had beside them since. */
function again(entities: EntityMap, { ops, made = [] }: TransactionEntry): readonly Op[] {
  const draft = new Draft(entities);
  return ops.map((op) => {
    const now = draft.valueFor(op);
    if (op.op !== "set" || op.attribute !== "body" || isSameValue(op, now, op.oldValue)) return op;
    const before = made.find((one) => one.entity === op.entity && one.attribute === "body");
    const isAsBefore = before?.op === "set" && now && withoutLastBlanks(now) === withoutLastBlanks(before.oldValue);
    return isAsBefore ? { ...before, oldValue: now } : op;
  });
}

interface Replayed {
  readonly db: AppState;
  readonly transaction?: Transaction;
  readonly restyled?: AppEvent;
}

/**
 * Applies the ops that nobody else's change stands against. The entry goes to the other stack with these alone, so
 * that the way back leaves the others' changes alone too.
 */
function replay(direction: "undo" | "redo", db: AppState, recorded: TransactionEntry, meta: TransactionMeta): Replayed {
  const entities = db.document?.entities ?? {};
  const entry = withFormerOrders(entities, recorded);
  const made = direction === "undo" ? withoutFirstWords(entities, invertOps(entry.ops)) : again(entities, entry);
  const { orders, formerOrders } = entry.context;
  const ordered =
    direction === "undo" ? inOrder(entities, made, formerOrders, orders) : inOrder(entities, made, orders);
  const step = withSizesOfNow(entities, ordered);
  const uncontested = freeOps(entities, entry, step);
  const slideId = entry.context.currentSlideId;
  const slide = storedSlide(db, slideId);
  const free = movesBeside(slide, step, uncontested);
  const follows: readonly Follow[] = [
    (after) => returnedBeside(slide, storedSlide(after, slideId), entry.context.places),
    (after, ops) => raisedBeside(slide, storedSlide(after, slideId), ops),
    (after) => carriedBack(slide, storedSlide(after, slideId), free, entry.context.children),
    (after, ops) => withRoomAnew(db, after, { ...entry, ops: step }, ops),
    // A step only knows the room that its own words took.
    (after, ops) => refitted(after, misfits(after, step, ops), db),
    // What somebody else has put on a card since has the colour that it needed there.
    (after, ops) => inkedEntities(db, after, ops, (direction === "redo" && entry.made) || step),
  ];
  const ops = follows.reduce<readonly Op[]>((done, follow) => followed(db, entry, done, follow), free);
  const done = direction === "undo" ? { ops: invertOps(ops), made: entry.ops } : { ops };
  const context = { ...entry.context, formats: formatsIn(db, ops) };
  const replayed: TransactionEntry = { ...entry, ...done, context, refused: false };
  const shifted = shiftHistory(direction, db, replayed);
  if (ops.length === 0) return { db: shifted };
  const transaction = buildTransaction(db.sources, { documentId: entry.documentId, ops, meta, entities });
  const after = showTransaction(shifted, transaction);
  const slides = ops.length > free.length ? restyledBy(step, after) : [];
  // What has been written since rests in that style where it would if a colleague had chosen it now.
  const restyled: AppEvent = ["styles/others-restyled", entities, after.document?.entities ?? {}, slides];
  return { db: after, transaction, ...(slides.length > 0 && { restyled }) };
}

/** The document's name goes back and forth with the title that it follows. */
function withName(effects: EffectMap, db: AppState, { ops, context }: TransactionEntry, untitled?: string): EffectMap {
  const [before, after] = [db, effects.db ?? db].map((state) => storedSlide(state, context.currentSlideId));
  const isWritten = before && after && ops.some(({ attribute }) => attribute === "body");
  return isWritten ? addTitleRename(effects, db, before, after, untitled) : effects;
}

function undo(db: AppState, entry: TransactionEntry, details?: TrackingDetails): EffectMap {
  const missing = missingSlide(db, entry);
  const back = invertOps(entry.ops);
  const returning = missing && bringsBack(back, missing) ? missing : undefined;
  const undone = isGone(db, entry, back) ? undefined : replay("undo", db, entry, invertMeta(entry.meta));
  if (!undone?.transaction) {
    const shifted = shiftHistory("undo", db, { ...entry, refused: true });
    const isMissed = !isOnGoneWords(db, back);
    // Once that has been said, the wish is for what was done before it.
    if ((entry.refused || !isMissed) && openHistory(shifted)?.undoStack.length)
      return { db: shifted, dispatch: ["history/undo", details] };
    if (!isMissed) return { db: shifted };
    return { db: shifted, dispatch: refusal("history/not-undone") };
  }
  const slideId = entry.context.currentSlideId;
  const isElsewhere = slideId && !missing && slideId !== db.editors[entry.documentId]?.currentSlideId;
  const events: AppEvent[] = missing && !returning ? [] : [restoreContext(entry)];
  if (isElsewhere) events.unshift(goTo(slideId));
  if (undone.restyled) events.push(undone.restyled);
  const arrivals = undone.transaction.ops.flatMap((op) =>
    op.op !== "set" && op.attribute === "slides" && isInsertion(op) ? op.value : [],
  );
  if (arrivals.length > 0) events.push(["styles/fit-arrivals", arrivals]);
  const effects: EffectMap = {
    db: undone.db,
    "dispatch-n": events,
    "entities/replay": [undone.transaction, returning ? [goTo(returning)] : []],
    "analytics/track": ["editor/undone", { ...details, meta: JSON.stringify(entry.meta) }],
  };
  return withName(effects, db, entry, t("frame/untitled"));
}

function redo(db: AppState, entry: TransactionEntry, { via, source }: TrackingDetails = {}): EffectMap {
  const { meta } = entry;
  const events = [...(meta.deletedSlideIds ? slideDeletionEvents(meta.deletedSlideIds) : [])];
  const always: EffectMap = {
    "analytics/track": ["editor/redone", { via, ...(source && { source }), meta: JSON.stringify(meta) }],
    "dispatch-n": events,
  };
  const missing = missingSlide(db, entry);
  const isLost = isGone(db, entry, entry.ops);
  const redone: Replayed = isLost ? { db: shiftHistory("redo", db, entry) } : replay("redo", db, entry, meta);
  if (!redone.transaction) events.push(refusal("history/not-redone"));
  if (redone.restyled) events.push(redone.restyled);
  if (isLost) return { ...always, db: redone.db };
  const before = new Set(openSlides(db));
  const added = openSlides(redone.db).find((id) => !before.has(id));
  let showing: AppEvent[] = missing ? [] : [restoreContext(entry)];
  if (added) showing = [goTo(added)];
  return withName({ ...always, db: redone.db, "entities/replay": [redone.transaction, showing] }, db, entry);
}

/** In a talk it would take an edit back, and the audience to its slide. */
const isSlip = (db: AppState, details?: TrackingDetails) =>
  details?.via !== "click" && pageContext(db.route) === "player";

/** A drag that is still under way is what the person wants to be rid of. */
const cancelGesture: EffectMap = { "dispatch-after": [["interaction/cancel"]] };

regEventFx("history/undo", ({ db: before }, details) => {
  if (isSlip(before, details)) return undefined;
  const { gesture, pendingEmbeds } = editorState(before) ?? {};
  if (gesture) return cancelGesture;
  const db = withoutDetour(before);
  const steps = openHistory(db)?.undoStack;
  const embed = pendingEmbeds?.at(-1);
  // It becomes a step only when its page has answered.
  if (embed && embed.stepsBefore === steps?.length) return { db, dispatch: ["editor/embed-failed", [embed.block.id]] };
  const entry = steps?.at(-1);
  if (!entry) return { db };
  return entry.action ? skipUndo(db, entry) : undo(db, entry, details);
});

regEventFx("history/redo", ({ db }, details) => {
  if (isSlip(db, details)) return undefined;
  if (editorState(db)?.gesture) return cancelGesture;
  const entry = openHistory(db)?.redoStack.at(-1);
  if (!entry) return undefined;
  if (entry.action) return skipRedo(db, entry);
  // Still done: the wish is for what was undone before it.
  if (entry.refused) return { db: shiftHistory("redo", db, entry), dispatch: ["history/redo", details] };
  return redo(db, entry, details);
});

regEventDb("history/others-changed", withFreedSteps);

regEventFx("slides/leave-deleted", ({ db }, slideIds) => {
  const shown = db.document && db.editors[db.document.id]?.currentSlideId;
  const slides = openSlides(db);
  if (!shown || !slideIds.includes(shown) || slides.includes(shown)) return undefined;
  // The deletion is the newest entry, and its op knows the slide's neighbours.
  const entry = openHistory(db)?.undoStack.at(-1);
  const deletion = entry?.action ? undefined : entry?.ops.filter(isDeletion).find((op) => op.value === shown);
  const neighbour = deletion?.anchors?.find((id) => slides.includes(id)) ?? slides[0];
  return neighbour ? { dispatch: goTo(neighbour) } : undefined;
});
