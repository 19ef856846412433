/*
 * Changes lists by treating the document as a flat row of lines, each a paragraph with a depth and
 * perhaps a list type. `linesOf` flattens the document, a command works out new lines, and `docOf`
 * nests them again. Commands that change lines one for one go through `changeLines`; those that
 * join or drop lines build the row themselves and then place the caret. Enter, Backspace and
 * Delete are chains in which the first command that applies ends the search, so their order
 * matters.
 */
import { continues, docOf, type Line, linesOf, type PlacedLine } from "app/text/editor/lines";
import { replaceDoc, restructure } from "app/text/editor/replace";
import { type ListType, schema } from "app/text/editor/schema";
import { chainCommands, deleteSelection, splitBlockKeepMarks } from "prosemirror-commands";
import type { Node } from "prosemirror-model";
import { splitListItemKeepMarks } from "prosemirror-schema-list";
import { type Command, type EditorState, TextSelection, type Transaction } from "prosemirror-state";

type Range = { readonly from: number; readonly to: number };

/**
 * Both ends count, so a caret at the very start or end of a line touches it.
 */
const touches = (line: PlacedLine, { from, to }: Range) => line.to >= from && line.from <= to;
const isCheckList = (list: ListType | undefined) => list === "checked_list" || list === "unchecked_list";
const isSameKind = (a: ListType | undefined, b: ListType | undefined) => a === b || (isCheckList(a) && isCheckList(b));
const unlisted = ({ paragraph }: Line): Line => ({ paragraph, depth: 0 });

type LineChange = (line: PlacedLine, before: readonly Line[]) => Line;

/** Changes the lines that the range touches; `before`: those above, as they have come out. */
export function changeLines(transaction: Transaction, range: Range, change: LineChange): Transaction {
  const lines: Line[] = [];
  for (const line of linesOf(transaction.doc)) lines.push(touches(line, range) ? change(line, lines) : line);
  // Read before the rebuild, because a step clears the stored marks and a format chosen for the
  // next typed letter would be lost.
  const marks = transaction.storedMarks;
  return restructure(transaction, docOf(lines)).setStoredMarks(marks);
}

function selectedLines({ doc, selection }: EditorState): readonly PlacedLine[] {
  return linesOf(doc).filter((line) => touches(line, selection));
}

function lineCommand(plan: (selected: readonly PlacedLine[], state: EditorState) => LineChange | false): Command {
  return (state, dispatch) => {
    // A plan of false means that the command doesn't apply, so a chain goes on to its next one.
    // Without dispatch the answer is the same and nothing changes.
    const change = plan(selectedLines(state), state);
    if (change) dispatch?.(changeLines(state.tr, state.selection, change).scrollIntoView());
    return change !== false;
  };
}

/** The type that all selected lines have already makes them paragraphs again. */
export function setListType(type: ListType): Command {
  // Ticked and unticked count as one type, so ticks survive when paragraphs join them. A paragraph
  // has depth 0 and is raised to 1.
  return lineCommand((selected) =>
    selected.every((line) => isSameKind(line.list, type))
      ? unlisted
      : (line) =>
          isSameKind(line.list, type) ? line : { paragraph: line.paragraph, depth: line.depth || 1, list: type },
  );
}

/** Items below the selected ones keep their depth. Applies only when every selected item has one to go under. */
export const indentItems: Command = lineCommand((selected, { doc }) => {
  const lines = linesOf(doc);
  const items = selected.filter((line) => line.list);
  const above = (item: PlacedLine) => lines.findLast((line) => line.from < item.from);
  // An item may end up at most one level below the line above, which counts one deeper if it is
  // indented too. For a and b at depth 1 with only b selected, 1 + 0 >= 1 holds; a first item has
  // 0 >= 1 and stops the whole command.
  const canNest = (item: PlacedLine) =>
    (above(item)?.depth ?? 0) + (items.some(({ from }) => from === above(item)?.from) ? 1 : 0) >= item.depth;
  if (items.length === 0 || !items.every(canNest)) return false;
  return (line) => (line.list ? { ...line, depth: line.depth + 1, start: undefined } : line);
});

function outdented(line: Line, before: readonly Line[]): Line {
  // Looks among lines already changed. If an item of the first level is selected with its child,
  // it is a paragraph by now, so the child becomes one too.
  const parent = before.findLast(({ depth }) => depth < line.depth);
  if (line.depth <= 1 || !parent?.list) return unlisted(line);
  const list = isSameKind(parent.list, line.list) ? line.list : parent.list;
  return { paragraph: line.paragraph, depth: line.depth - 1, list };
}

/** An item follows its parent, in the parent's list; one of the first level becomes a paragraph. */
export const outdentItems: Command = lineCommand((selected) => selected.some((line) => line.list) && outdented);

/** Ticks the item whose text holds the position, or takes its tick away. */
export function toggleChecked(position?: number): Command {
  return (state, dispatch) => {
    const range = position === undefined ? state.selection : { from: position, to: position };
    // The first check item decides for all: with a ticked and an unticked one selected, both end
    // up unticked.
    const first = linesOf(state.doc).find((line) => touches(line, range) && isCheckList(line.list));
    if (!first) return false;
    const list = first.list === "checked_list" ? "unchecked_list" : "checked_list";
    dispatch?.(changeLines(state.tr, range, (line) => (isCheckList(line.list) ? { ...line, list } : line)));
    return true;
  };
}

const splitItem = splitListItemKeepMarks(schema.nodes.list_item);

/** The line that Enter makes in a ticked item is not ticked. */
export const splitCheckedItem: Command = (state, dispatch) => {
  const { $from } = state.selection;
  // The caret's paragraph lies in an item in a list, so it is at least at depth 3, and two levels
  // up is the list.
  if ($from.depth < 3 || $from.node(-2).type.name !== "checked_list") return false;
  const pushesDown = $from.parentOffset === 0;
  return splitItem(
    state,
    dispatch &&
      ((transaction) => {
        // At the start of the text the words move down and the empty item stays above, at the old
        // position. Otherwise the new item is the lower one, where the selection now is.
        const fresh = pushesDown ? { from: $from.pos, to: $from.pos } : transaction.selection;
        dispatch(changeLines(transaction, fresh, (line) => ({ ...line, list: "unchecked_list" })));
      }),
  );
};

const inEmptyLine = ({ selection }: EditorState) => selection.empty && selection.$from.parent.content.size === 0;

/** What is selected over several items gives way to a new one. */
const replaceItems: Command = (state, dispatch) => {
  const { $from, $to } = state.selection;
  const [lines, selected] = [linesOf(state.doc), selectedLines(state)];
  const [first, last] = [selected[0], selected.at(-1)];
  // A selection within one paragraph is left to the commands after this one.
  if (!first?.list || !last || $from.sameParent($to)) return false;
  const [start, end] = [first, last].map(({ from }) => lines.findIndex((line) => line.from === from)) as [
    number,
    number,
  ];
  // With a|b, c and d|e selected from bar to bar, upper keeps a, lower keeps e, and c is dropped.
  // The lower line takes the first one's depth and type.
  const upper = { ...first, paragraph: first.paragraph.cut(0, $from.parentOffset) };
  const list = first.list === "checked_list" ? "unchecked_list" : first.list;
  const lower = { ...first, list, paragraph: last.paragraph.cut($to.parentOffset) };
  const transaction = state.tr;
  replaceDoc(transaction, docOf([...lines.slice(0, start), upper, lower, ...lines.slice(end + 1)]));
  const caret = linesOf(transaction.doc)[start + 1]?.from ?? 0;
  dispatch?.(transaction.setSelection(TextSelection.create(transaction.doc, caret)).scrollIntoView());
  return true;
};

/** Enter. */
export const splitLine: Command = chainCommands(
  (state, dispatch) => inEmptyLine(state) && outdentItems(state, dispatch),
  replaceItems,
  splitCheckedItem,
  splitItem,
  splitBlockKeepMarks,
);

/** The caret's line takes the text of the next one (1), or gives its own to the one before (-1). */
function joinLines(direction: 1 | -1): Command {
  return (state, dispatch) => {
    const { empty, from, $from } = state.selection;
    if (!empty || $from.parentOffset !== (direction === 1 ? $from.parent.content.size : 0)) return false;
    const lines = linesOf(state.doc);
    // Finds the upper line of the pair: the caret's own for 1, the one before for -1. In the first
    // line that gives -1, where there is no line, and the command refuses.
    const index = lines.findIndex((line) => touches(line, { from, to: from })) + Math.min(direction, 0);
    const [upper, lower] = [lines[index], lines[index + 1]];
    if (!upper || !lower) return false;
    const paragraph = upper.paragraph.copy(upper.paragraph.content.append(lower.paragraph.content));
    const transaction = state.tr;
    replaceDoc(transaction, docOf([...lines.slice(0, index), { ...upper, paragraph }, ...lines.slice(index + 2)]));
    // The old end of the upper line is where the texts meet, and it still holds because nothing
    // before it has changed.
    dispatch?.(transaction.setSelection(TextSelection.create(transaction.doc, upper.to)).scrollIntoView());
    return true;
  };
}

/**
 * At the start of an item Backspace first outdents; only a plain paragraph goes on to be joined
 * with the line above.
 */
const atLineStart = ({ selection }: EditorState) => selection.empty && selection.$from.parentOffset === 0;

/** Where none of these applies, the browser deletes. */
export const deleteBackward: Command = chainCommands(
  (state, dispatch) => atLineStart(state) && outdentItems(state, dispatch),
  joinLines(-1),
  deleteSelection,
);

export const deleteForward: Command = chainCommands(joinLines(1), deleteSelection);

function isTidy(parent: Node): boolean {
  const asList = (node: Node) => ({ list: node.type.name as ListType, start: node.attrs.start });
  // Fails on two neighbouring lists that could be one, or on a leftover indent, at any depth.
  return parent.children.every((node, index) => {
    if (node.isTextblock) return true;
    const previous = parent.maybeChild(index - 1);
    const joinable = previous?.type.isInGroup("list") && continues(asList(previous), asList(node));
    return !joinable && !node.attrs.indent && isTidy(node);
  });
}

/** Lists that have come to touch become one, and pasted flat lists are nested. */
export function normalizeLists(transaction: Transaction): Transaction {
  if (!transaction.docChanged || isTidy(transaction.doc)) return transaction;
  // The lines stay as they are; taking the document apart and nesting it again does the work.
  return changeLines(transaction, transaction.selection, (line) => line);
}

/** Of the selected lines, each once. */
export function selectedListTypes({ doc, selection }: EditorState): readonly ListType[] {
  const types = new Set<ListType>();
  doc.nodesBetween(selection.from, selection.to, (node, position) => {
    if (!node.isTextblock) return true;
    // This position is just before the paragraph, so its parent is the item and one level up is
    // the list. Depth 0 is a paragraph outside lists.
    const inside = doc.resolve(position);
    if (inside.depth > 0) types.add(inside.node(-1).type.name as ListType);
    return false;
  });
  return [...types];
}
