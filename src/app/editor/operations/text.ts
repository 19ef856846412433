// What follows for the slide and the document when a text changes.

import { textEntries } from "app/editor/commands/insertions";
import { editorState, updateEditor } from "app/editor/db";
import { isBesideWords } from "app/editor/operations/beside-words";
import { bodyBelow } from "app/editor/operations/body-below";
import { isStanding, type Standing } from "app/editor/operations/columns";
import { drawnOn } from "app/editor/operations/dividing";
import {
  blocksIn,
  findPlaced,
  idsOf,
  isGroup,
  isText,
  type SlideChild,
  storeChanges,
  storedSlide,
} from "app/editor/operations/edit";
import { beginWith, endWith } from "app/editor/operations/known-rooms";
import { distanceFrom, type Ground, isSame } from "app/editor/operations/making-way";
import { textsBelowPictures } from "app/editor/operations/on-cards";
import { hasMadeWay, rememberPut } from "app/editor/operations/own-room";
import { moved } from "app/editor/operations/placing";
import {
  type Arrangement,
  arrange,
  arrangementBefore,
  keepResting,
  leave,
  restingPlace,
  restingPlaces,
} from "app/editor/operations/resting";
import { rowsOn, withRowsOnSlide } from "app/editor/operations/rows-on-slide";
import { isEnabled } from "app/services/feature-flags/fx";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import { memoLimit } from "lib/collections/memo";
import { minY, rectHeight } from "lib/geometry";
import { allBlocks } from "model/entities/groups";
import { slideIdsOf } from "model/entities/read";
import { isBlankHtml } from "model/rich-html";
import { textStyles } from "model/theme/core";
import type {
  EntityId,
  ResolvedSlide,
  ResolvedTheme,
  SlideId,
  TableBlock,
  TextBlock,
  TransactionMeta,
} from "model/types";
import type { EffectMap } from "store/effects";
import { readSub } from "store/subs";

const LONGEST_TITLE = 100;

/** What to put into a slide when `changed` have grown or shrunk: they, and those of `texts` that make way for them. */
export function reflowTextBlocks<Some extends Standing>(
  changed: readonly Some[],
  texts: readonly Some[],
  theme: ResolvedTheme,
  { resting = texts, ...ground }: Partial<Omit<Ground, "theme">> & { readonly resting?: readonly Standing[] } = {},
): readonly Some[] {
  const after = texts.map((text) => changed.find(({ id }) => id === text.id) ?? text);
  return arrange(resting, texts, after, { theme, drawn: [], ...ground }).filter((text) => !texts.includes(text));
}

/** What pushes each other: what is loose, and what is within a group. */
function neighbours(slide: ResolvedSlide): readonly (readonly Standing[])[] {
  const groups = isEnabled("group-text-reflow") ? slide.children.filter(isGroup) : [];
  return [slide.children, ...groups.map((group) => blocksIn([group]))].map((children) => children.filter(isStanding));
}

/** The changed things, and the texts that make way for them. */
export function withReflow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  resting?: readonly Standing[],
): readonly SlideChild[] {
  // What is below a table has only its lower edge to make way for.
  const toLowerEdge = (table: TableBlock) => {
    const yStart = findPlaced(slide, [table.id])[0]?.frame.yStart ?? table.frame.yStart;
    return { ...table, frame: { ...table.frame, yStart } };
  };
  const pushers = changed.filter(isStanding).map((child) => (child.type === "table" ? toLowerEdge(child) : child));
  if (pushers.length === 0 || isEnabled("disable-text-reflow")) return changed;
  const drawn = drawnOn(slide);
  const rows = rowsOn(slide, changed, resting);
  const inRows = new Set(idsOf([...rows.flatMap(({ texts }) => texts), ...textsBelowPictures(slide)]));
  const reflow = (all: readonly (readonly Standing[])[]) => {
    const reflowed = all.flatMap((texts) => {
      const own = pushers.filter((text) => texts.some(({ id }) => id === text.id));
      return own.length > 0 ? reflowTextBlocks(own, texts, slide.theme, { resting, drawn, isBesideWords, inRows }) : [];
    });
    const texts = reflowed.filter(isText);
    const placed = [...changed.filter((child) => !texts.some(({ id }) => id === child.id)), ...texts];
    return rows.reduce<readonly SlideChild[]>((all, one) => withRowsOnSlide(one, changed, all), placed);
  };
  const placed = reflow(neighbours(slide));
  const body = bodyBelow(slide, changed, { placed, resting });
  if (!body) return placed;
  // What lies on a card goes with it, and not with the text above.
  const inBody = new Set(idsOf(blocksIn(body.units.flatMap(({ child, contents }) => [child, ...contents]))));
  return reflow(
    neighbours(slide).flatMap((texts) => [
      texts.filter(({ id }) => inBody.has(id)),
      texts.filter(({ id }) => !inBody.has(id)),
    ]),
  );
}

/** The texts that make way for one that is resized. */
export function pushDown(slide: ResolvedSlide, before: TextBlock, after: TextBlock): readonly TextBlock[] {
  return withReflow(slide, [after]).filter((child): child is TextBlock => isText(child) && child.id !== before.id);
}

const arrangedBefore = memoLimit((slide: ResolvedSlide) => arrangementBefore(neighbours(slide).flat(), drawnOn(slide)));

export const arrangementOf = (db: AppState, slide: ResolvedSlide): Arrangement =>
  editorState(db)?.arrangements?.[slide.id] ?? arrangedBefore(slide);

export const arrangedBy = (db: AppState, slideId: SlideId, arrangement: Arrangement): AppState =>
  updateEditor(db, { arrangements: { ...editorState(db)?.arrangements, [slideId]: arrangement } });

/** Every step of a drag asks for it, and the slide stays the same meanwhile. */
const knownResting = new WeakMap<ResolvedSlide, { readonly by: Arrangement; readonly resting: readonly Standing[] }>();

function restingTexts(db: AppState, slide: ResolvedSlide): readonly Standing[] {
  const by = arrangementOf(db, slide);
  const known = knownResting.get(slide);
  const reckon = () =>
    neighbours(slide).flatMap((texts) => restingPlaces(by, texts, { theme: slide.theme, isBesideWords }));
  const resting = known?.by === by ? known.resting : reckon();
  knownResting.set(slide, { by, resting });
  const merging = editorState(db)?.mergings?.[slide.id];
  beginWith(slide, resting, merging !== undefined && !merging.isInOrder);
  return resting;
}

/** As they were before they grew. */
export const beforeGrowth = (db: AppState, slide: ResolvedSlide, texts: readonly SlideChild[]): readonly Standing[] =>
  restingTexts(db, slide).filter((rest) =>
    texts.some(({ id, frame }) => id === rest.id && rectHeight(frame) > rectHeight(rest.frame)),
  );

function takesOtherRoom(slide: ResolvedSlide, text: SlideChild): boolean {
  const [before] = isStanding(text) ? findPlaced(slide, [text.id]) : [];
  return before !== undefined && !isSame(rectHeight(before.frame), rectHeight(text.frame));
}

export interface Room {
  /** What was changed, and the texts that make way for it. */
  readonly placed: readonly SlideChild[];
  /** Where all texts rest, and the tables among them, if any makes way. */
  readonly resting?: readonly Standing[];
  /** All lies as it did when the slide had these words and this style. */
  readonly isKnown?: boolean;
}

/** Most keys need no other room. */
export function withRoom(db: AppState, slide: ResolvedSlide, changed: readonly SlideChild[]): Room {
  if (!changed.some((child) => takesOtherRoom(slide, child))) return { placed: changed };
  const resting = restingTexts(db, slide);
  return { placed: withReflow(slide, changed, resting), resting };
}

/** `slide`: as it is by now. */
export function leaving(db: AppState, slide: ResolvedSlide, resting: readonly Standing[]): AppState {
  const texts = neighbours(slide).flat();
  keepResting(resting, texts);
  const arrangement = leave(arrangementOf(db, slide), resting, texts, drawnOn(slide));
  return arrangedBy(db, slide.id, arrangement);
}

/** So that the texts find back to their resting places. */
export function withArrangement(db: AppState, slideId: SlideId, resting: Room["resting"]): AppState {
  const slide = storedSlide(db, slideId);
  if (!slide || !resting) return db;
  // Beside what others have written it is put right once all is settled.
  endWith(slide, resting, editorState(db)?.mergings?.[slideId] !== undefined);
  return leaving(db, slide, resting);
}

/** Stores what somebody has put elsewhere by hand. It goes on making way there. */
export function storePlaces(
  db: AppState,
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  meta: TransactionMeta,
): AppState {
  const stored = storeChanges(db, slide, changed, meta);
  const after = storedSlide(stored, slide.id);
  const isLowered = (child: SlideChild) => hasMadeWay(child) || restingPlace(child) !== child.frame;
  if (!after || !slide.children.some(isLowered)) return stored;
  rememberPut(slide, after);
  // What was put elsewhere no longer tells where it rested.
  const arranged = arrangedBy(stored, slide.id, arrangementOf(db, slide));
  return leaving(arranged, after, restingTexts(arranged, after));
}

/**
 * What a colleague's words have changed counts as if they had been written here: texts that these have pushed rest where
 * they did, and those that have gone with the cards below rest there.
 */
export function withOthersPlaces(
  db: AppState,
  before: ResolvedSlide,
  after: ResolvedSlide,
  pushed: readonly EntityId[],
): AppState {
  const resting = restingTexts(db, before).map((rest) => {
    const [[was], [now]] = [findPlaced(before, [rest.id]), findPlaced(after, [rest.id])];
    if (!was || !now || !isStanding(was) || !isStanding(now) || pushed.includes(rest.id)) return rest;
    const isCarried = hasMadeWay(was) || hasMadeWay(now) || isSame(distanceFrom(rest, was), 0);
    return isCarried ? moved(rest, [0, distanceFrom(was, now)]) : rest;
  });
  return leaving(db, after, resting);
}

const LINE_END = /<br\b[^<>]*>(?!<\/p>)|<\/p>/gi;

function textOf(line: string): string {
  // Only a reference such as "&amp;" needs the browser's parser.
  if (!line.includes("&")) return line.replace(/<[^<>]*>/g, "");
  // Inert, and far quicker than a document of its own.
  const template = document.createElement("template");
  template.innerHTML = line;
  return template.content.textContent ?? "";
}

/** With something in it. Asked at every save of a typed text, which may be long. */
function firstLine(html = ""): string {
  for (const line of html.split(LINE_END)) {
    const text = textOf(line).trim();
    if (text) return text;
  }
  return "";
}

/** The first line of the slide's largest text; of equals, the topmost. */
function titleOf(slide: ResolvedSlide): string {
  const rank = (block: TextBlock) => textStyles.indexOf(block.textStyle);
  const [headline] = allBlocks(slide)
    .filter(isText)
    .filter(({ body }) => !isBlankHtml(body))
    .sort((a, b) => rank(a) - rank(b) || minY(a.frame) - minY(b.frame));
  // A new text's first words are only there to be replaced.
  if (textEntries.some(({ body }) => body === headline?.body)) return t("frame/untitled");
  return [...firstLine(headline?.body).replace(/\s+/g, " ").trim()].slice(0, LONGEST_TITLE).join("");
}

const hasWords = (slide: ResolvedSlide | undefined) =>
  slide !== undefined && allBlocks(slide).some((block) => isText(block) && !isBlankHtml(block.body));

/** The one that the document is called after. */
function isFirstWithWords(state: AppState, { id }: ResolvedSlide): boolean {
  const order = state.document ? slideIdsOf(state.document.entities, state.document.id) : [];
  return order.find((slideId) => slideId === id || hasWords(storedSlide(state, slideId))) === id;
}

/**
 * The document takes the title that is typed on its first slide, until somebody gives it a name of its own. Where no
 * title is left, it keeps the last one, unless `untitled` says otherwise.
 */
export function addTitleRename(
  effects: EffectMap,
  state: AppState,
  before: ResolvedSlide,
  after: ResolvedSlide,
  untitled = "",
): EffectMap {
  const name = readSub("document/title") || t("frame/untitled");
  // Where a colleague writes too, the slide has another title by now.
  const { givenName, chosenName } = editorState(state) ?? {};
  const isGiven = [t("frame/untitled"), givenName].includes(name);
  // The title may pass through the chosen name while it is typed.
  if (!state.document || name === chosenName || !isFirstWithWords(state, after)) return effects;
  // Reading a title takes a while, and this is asked at every save.
  if (!isGiven && name !== titleOf(before)) {
    return { ...effects, db: updateEditor(effects.db ?? state, { chosenName: name }) };
  }
  const title = titleOf(after) || untitled;
  // Whoever writes elsewhere on the slide leaves it to the colleague who is at the title.
  if (!title || title === name || title === titleOf(before)) return effects;
  const db = updateEditor(effects.db ?? state, { givenName: title });
  return {
    ...effects,
    db,
    fx: [...(effects.fx ?? []), ["dispatch", ["document/rename", state.document.id, title, true]]],
  };
}
