// What follows for the slide and the document when a text changes.

import { editorState, updateEditor } from "app/editor/db";
import { blocksIn, isGroup, type SlideChild } from "app/editor/operations/edit";
import { arrange, isArranged, isInPlace } from "app/editor/operations/making-way";
import { isEnabled } from "app/services/feature-flags/fx";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import { minY } from "lib/geometry";
import { allBlocks } from "model/entities/groups";
import { isBlankHtml } from "model/rich-html";
import { textStyles } from "model/theme/core";
import type { EntityId, ResolvedSlide, ResolvedTheme, SlideId, TextBlock } from "model/types";
import type { EffectMap } from "store/effects";
import { readSub } from "store/subs";

const LONGEST_TITLE = 100;

const isText = (child: SlideChild): child is TextBlock => child.kind === "block" && child.type === "text";

/** What to put into a slide when `changed` have grown or shrunk: they, and those of `texts` that make way for them. */
export function reflowTextBlocks(
  changed: readonly TextBlock[],
  texts: readonly TextBlock[],
  theme: ResolvedTheme,
  start = texts,
): readonly TextBlock[] {
  const after = texts.map((text) => changed.find(({ id }) => id === text.id) ?? text);
  return arrange(start, texts, after, theme).filter((text) => !texts.includes(text));
}

/** The texts that push each other: loose ones, and those within a group. */
function neighbours(slide: ResolvedSlide): readonly (readonly TextBlock[])[] {
  const groups = isEnabled("group-text-reflow") ? slide.children.filter(isGroup) : [];
  return [slide.children, ...groups.map((group) => blocksIn([group]))].map((children) => children.filter(isText));
}

/** The changed things, and the texts that make way for them. */
export function withReflow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  start?: readonly TextBlock[],
): readonly SlideChild[] {
  if (!changed.some(isText) || isEnabled("disable-text-reflow")) return changed;
  const reflowed = neighbours(slide).flatMap((texts) => {
    const own = changed.filter(isText).filter((text) => texts.some(({ id }) => id === text.id));
    return own.length > 0 ? reflowTextBlocks(own, texts, slide.theme, start) : [];
  });
  return [...changed.filter((child) => !reflowed.some(({ id }) => id === child.id)), ...reflowed];
}

/**
 * How the slide's texts lay before any of them grew or shrank; as they lie now when somebody has put one elsewhere since.
 * A new text is not among them, and pushes nothing, until it has been put somewhere or another is changed.
 */
export function textsAtStart(
  db: AppState,
  slide: ResolvedSlide,
  changed: readonly { readonly id: EntityId }[],
): readonly TextBlock[] {
  const { addedText, textsAtStart: starts } = editorState(db) ?? {};
  const isUnplaced = (text: TextBlock) =>
    addedText?.id === text.id && isInPlace(addedText, text) && changed.some(({ id }) => id === text.id);
  const known = neighbours(slide).map((texts) => texts.filter((text) => !isUnplaced(text)));
  const start = starts?.[slide.id];
  return start && known.every((texts) => isArranged(start, texts, slide.theme)) ? start : known.flat();
}

export function withTextsAtStart(db: AppState, slideId: SlideId, texts: readonly TextBlock[]): AppState {
  return updateEditor(db, { textsAtStart: { ...editorState(db)?.textsAtStart, [slideId]: texts } });
}

const LINE_END = /<br\b[^<>]*>(?!<\/p>)|<\/p>/gi;

/** With something in it. Asked at every save of a typed text, which may be long. */
function firstLine(html = ""): string {
  // Inert, and far quicker than a document of its own.
  const template = document.createElement("template");
  for (const line of html.split(LINE_END)) {
    template.innerHTML = line;
    const text = template.content.textContent?.trim();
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
  return [...firstLine(headline?.body).replace(/\s+/g, " ").trim()].slice(0, LONGEST_TITLE).join("");
}

/** The document takes the title that is typed on its first slide, until somebody gives it a name of its own. */
export function addTitleRename(
  effects: EffectMap,
  state: AppState,
  before: ResolvedSlide,
  after: ResolvedSlide,
): EffectMap {
  if (!state.document || after.index !== 0) return effects;
  const [name = "", title] = [readSub("document/title"), titleOf(after)];
  // Where a colleague writes too, the slide has another title by now.
  const follows = ["", t("frame/untitled"), titleOf(before), editorState(state)?.givenName].includes(name);
  if (!title || title === name || !follows) return effects;
  const db = updateEditor(effects.db ?? state, { givenName: title });
  return { ...effects, db, fx: [...(effects.fx ?? []), ["dispatch", ["document/rename", state.document.id, title]]] };
}
