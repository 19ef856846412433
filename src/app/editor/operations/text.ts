// What follows for the slide and the document when a text changes.

import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import { minY } from "lib/geometry";
import { allBlocks } from "model/entities/groups";
import { isBlankHtml } from "model/rich-html";
import { textStyles } from "model/theme/core";
import type { ResolvedSlide, TextBlock } from "model/types";
import type { EffectMap } from "store/effects";
import { readSub } from "store/subs";

const LONGEST_TITLE = 100;

/** A line for each paragraph. */
export function plainText(html: string | undefined): string {
  const lines = (html ?? "").replace(/<br\b[^<>]*>(?!<\/p>)|<\/p>/gi, "\n");
  return (new DOMParser().parseFromString(lines, "text/html").body.textContent ?? "").replace(/\n$/, "");
}

/** The first line of the slide's largest text; of equals, the topmost. */
export function titleOf(slide: ResolvedSlide): string {
  const rank = (block: TextBlock) => textStyles.indexOf(block.textStyle);
  const [headline] = allBlocks(slide)
    .filter((block): block is TextBlock => block.type === "text" && !isBlankHtml(block.body))
    .sort((a, b) => rank(a) - rank(b) || minY(a.frame) - minY(b.frame));
  const [line = ""] = plainText(headline?.body).trim().split("\n");
  return [...line.replace(/\s+/g, " ").trim()].slice(0, LONGEST_TITLE).join("");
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
  const follows = ["", t("frame/untitled"), titleOf(before)].includes(name);
  if (!title || title === name || !follows) return effects;
  return { ...effects, fx: [...(effects.fx ?? []), ["dispatch", ["document/rename", state.document.id, title]]] };
}
