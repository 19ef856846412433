/*
 * Derives what the side panels show from the state and from other subscriptions. The workflow is
 * gathered from the selected slides or, with none selected, from the current one, and is summed up
 * so that a control can show a common value or a mixed one.
 */
import type { Reactions } from "api/objects";
import { commonValue } from "app/editor/operations/attributes";
import type { Assignee } from "app/editor/subs";
import { isBlankHtml } from "model/rich-html";
import type { EditorId, SlideId, SlideStatus } from "model/types";
import { isRegistered, regSub } from "store/subs";

/** Of the slides that a status or an assignee would go to. */
interface Workflow {
  readonly count: number;
  /** Those that all of them have. */
  readonly status?: SlideStatus;
  readonly assignee?: Assignee;
  /**
   * A slide without a status counts as well: one with and one without make a set of 2, so this is
   * true.
   */
  readonly mixedStatus: boolean;
  /**
   * Compared by editor id, not by the assignee objects.
   */
  readonly mixedAssignees: boolean;
  /** Of the slide shown. */
  readonly current: { readonly status?: SlideStatus; readonly assignee?: EditorId };
  /** Nobody can be invited to it. */
  readonly isPrivate: boolean;
}

declare module "store/registry" {
  interface Subs {
    "option-panels/workflow": [[], Workflow];
    "option-panels/has-notes": [[], boolean];
    "option-panels/reactions": [[slideId: SlideId], Reactions[SlideId] | undefined];
  }
}

regSub("option-panels/open-panel", ({ select }) => select((db) => db.optionPanel));

regSub("option-panels/workflow", ({ read, select }) => {
  const currentId = read("editor/current-slide-id");
  const selected = [...read("editor/selected-slide-ids")];
  // Empty only when nothing is selected and there is no current slide; the count is then 0 and
  // nothing is mixed.
  const slides = (selected.length > 0 || !currentId ? selected : [currentId]).map((id) => read("slides/info", id));
  const current = currentId === undefined ? undefined : read("slides/info", currentId);
  return {
    count: slides.length,
    status: commonValue(slides, ({ status }) => status),
    assignee: commonValue(slides, ({ assignee }) => assignee),
    mixedStatus: new Set(slides.map(({ status }) => status)).size > 1,
    mixedAssignees: new Set(slides.map(({ assignee }) => assignee?.editorId)).size > 1,
    current: { status: current?.status, assignee: current?.assignee?.editorId },
    isPrivate: select((db) => db.page.location?.privateSpace) ?? false,
  };
});

regSub("option-panels/has-notes", ({ read }) => !isBlankHtml(read("editor/settled-slide")?.notes));

// The subscription for comments may not be registered yet, and reading waits for that.
regSub("option-panels/reactions", ({ read }, slideId) =>
  isRegistered("comments/reactions") ? read("comments/reactions")[slideId] : undefined,
);
