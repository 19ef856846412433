/*
 * Works out which commands the editor's palette offers, and in what order, from a description of
 * the editor's situation. `editorRootCommands` joins fixed lists with conditional ones, which come
 * out empty when their condition fails, and drops repeats at the end. The result is ids only;
 * nothing here reads the store or runs a command.
 */
import { insertions } from "app/editor/commands/insertions";

/** What decides which commands the editor's palette offers. */
export interface EditorSituation {
  readonly selectedSlides: number;
  readonly selectedBlocks: number;
  readonly selectedGroups: number;
  /** Selected texts whose attributes differ from their style's. */
  readonly styledBlocks: number;
  /** A text or a table's cell is being typed in. */
  readonly typing: boolean;
  readonly hasBackgroundImage: boolean;
  readonly slideSkipped: boolean;
  readonly inCall: boolean;
  readonly notifications: boolean;
  /** What the palette's own builders give for the selection. */
  readonly blockActions: readonly string[];
  /**
   * Added without a condition, so an empty list has to stand for nothing to offer.
   */
  readonly lock: readonly string[];
  readonly general: readonly string[];
}

export const slideCommands = [
  "slides/duplicate",
  "slides/delete",
  "slides/copy",
  "slides/cut",
  "sub-command/assign",
  "sub-command/slide-status",
  "slide-number/toggle",
];

const addCommands = [
  "slide-picker/open",
  "editor/add-slide",
  "click-to-add/text",
  "click-to-add/shape",
  "sub-command/go-to-slide",
  "sub-command/apply-style",
];

/**
 * The insertions are read once, when the module loads; a key added later wouldn't appear.
 */
const documentCommands = [
  ...[...insertions.keys()].map((key) => `insert/${key}`),
  "presenting/start",
  "share-dialog/open",
  "comments/open",
  "history/undo",
  "history/redo",
  "document/start-renaming",
  "document/duplicate",
  "document/copy-link",
];

/**
 * A single block gets all of its actions. Several get the alignment and only the first action:
 * three blocks with the actions a and b give "sub-command/align" and a. While somebody types there
 * are none.
 */
function blockCommands({ typing, selectedBlocks, blockActions }: EditorSituation): readonly string[] {
  if (typing || selectedBlocks === 0) return [];
  return selectedBlocks === 1 ? blockActions : ["sub-command/align", ...blockActions.slice(0, 1)];
}

export const when = (condition: boolean, ...commands: readonly string[]) => (condition ? commands : []);

/** In the order offered: first what concerns the selection, then the slide, the presentation, the application. */
export function editorRootCommands(situation: EditorSituation): readonly string[] {
  const { selectedBlocks, selectedGroups } = situation;
  const commands = [
    ...when(situation.selectedSlides > 0, ...slideCommands),
    ...when(selectedBlocks + selectedGroups > 1, "editor/group-selection"),
    ...blockCommands(situation),
    ...when(situation.styledBlocks > 0, "text-style/reset-blocks"),
    ...situation.lock,
    ...when(selectedGroups > 0, ...situation.blockActions.slice(0, 1)),
    ...addCommands,
    ...(situation.hasBackgroundImage
      ? ["background/replace", "background/unset", "background/remove"]
      : ["background/add"]),
    ...documentCommands,
    situation.slideSkipped ? "slide/unskip" : "slide/skip",
    "sub-command/open-document",
    "sub-command/switch-workspace",
    ...when(situation.inCall, "live-collab/leave"),
    "tabs/go-to-dashboard",
    "pdf/export",
    "pptx/export",
    ...when(situation.notifications, "subscriptions/subscribe", "subscriptions/unsubscribe"),
    ...situation.general,
  ];
  // A set keeps the first place of each id. With two blocks and a group selected, the first block
  // action is added twice above and offered once.
  return [...new Set(commands)];
}
