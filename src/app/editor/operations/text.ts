// What follows for the slide and the document when a text changes.

import { editorState, updateEditor } from "app/editor/db";
import { blocksIn, isGroup, type SlideChild } from "app/editor/operations/edit";
import { isInPlace, makeWay, type TextsAtStart } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import { isEnabled } from "app/services/feature-flags/fx";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import { minY, offset } from "lib/geometry";
import { allBlocks } from "model/entities/groups";
import { isBlankHtml } from "model/rich-html";
import { textStyles } from "model/theme/core";
import type { BlockId, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";
import type { EffectMap } from "store/effects";
import { readSub } from "store/subs";

const LONGEST_TITLE = 100;

const isText = (child: SlideChild): child is TextBlock => child.kind === "block" && child.type === "text";

/** What to put into a slide when `changed` have grown or shrunk: they, and those of `texts` that make way for them. */
export function reflowTextBlocks(
  changed: readonly TextBlock[],
  texts: readonly TextBlock[],
  theme: ResolvedTheme,
  start?: TextsAtStart,
): readonly TextBlock[] {
  const now = new Map(texts.map((text) => [text.id, text]));
  for (const text of changed) {
    const [stored, before] = [texts.find(({ id }) => id === text.id), now.get(text.id)];
    // One that changed before it may have pushed it already.
    const after = stored && before ? moved(text, offset(stored.frame, before.frame)) : text;
    const pushed = before ? makeWay(before, after, [...now.values()], theme, start) : [];
    for (const one of [...pushed, after]) now.set(one.id, one);
  }
  return [...now.values()].filter((text) => !texts.includes(text));
}

/** The changed things, and the texts that make way for them: loose ones for loose ones, members within their group. */
export function withReflow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  start?: TextsAtStart,
): readonly SlideChild[] {
  if (!changed.some(isText) || isEnabled("disable-text-reflow")) return changed;
  const groups = isEnabled("group-text-reflow") ? slide.children.filter(isGroup) : [];
  const reflowed = [slide.children, ...groups.map((group) => blocksIn([group]))].flatMap((neighbours) => {
    const texts = neighbours.filter(isText);
    const own = changed.filter(isText).filter((text) => texts.some(({ id }) => id === text.id));
    return own.length > 0 ? reflowTextBlocks(own, texts, slide.theme, start) : [];
  });
  return [...changed.filter((child) => !reflowed.some(({ id }) => id === child.id)), ...reflowed];
}

/** Notes how the slide's texts lie when the writing in one of them begins, until it is put elsewhere or another is chosen. */
export function beginWriting(db: AppState, id: BlockId, slide: ResolvedSlide): AppState {
  const texts = allBlocks(slide).filter(isText);
  const written = texts.find((text) => text.id === id);
  const start = editorState(db)?.textsAtStart;
  const goesOn = written && start?.written.id === id && isInPlace(start.written, written);
  return goesOn ? db : updateEditor(db, { textsAtStart: written && { written, texts } });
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
