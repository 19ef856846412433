// The outline's own small schema: headlines, and the points under them.
import { readPlainList } from "app/text/plain-list";
import { baseKeymap, setBlockType } from "prosemirror-commands";
import { history, redo, undo } from "prosemirror-history";
import { keymap } from "prosemirror-keymap";
import { Fragment, type Node, type ResolvedPos, Schema, Slice } from "prosemirror-model";
import { type Command, EditorState, Plugin, TextSelection } from "prosemirror-state";
import { Decoration, DecorationSet } from "prosemirror-view";

/** Most programs put the words of a list's item into a paragraph in it, which would leave an empty point above them. */
const isPoint = (item: HTMLElement) => (item.querySelector(":scope > p") ? false : null);

const outlineSchema = new Schema({
  nodes: {
    doc: { content: "headline (headline | paragraph)*" },
    headline: { content: "text*", parseDOM: [{ tag: "h1, h2, h3, h4, h5, h6" }], toDOM: () => ["h3", 0] },
    paragraph: { content: "text*", parseDOM: [{ tag: "p" }, { tag: "li", getAttrs: isPoint }], toDOM: () => ["p", 0] },
    text: {},
  },
});

const { headline, paragraph } = outlineSchema.nodes;

/** The key is used up even where nothing changes, so that the focus stays. */
const always =
  (command: Command): Command =>
  (state, dispatch) => {
    command(state, dispatch);
    return true;
  };

export const indent = always(
  (state, dispatch) => state.selection.$from.index(0) > 0 && setBlockType(paragraph)(state, dispatch),
);

export const unindent = always(setBlockType(headline));

/** A line goes on in one of its kind; Enter in an empty point begins the next slide. */
const enter: Command = (state, dispatch) => {
  const { $from, empty } = state.selection;
  if (empty && $from.parent.type === paragraph && $from.parent.content.size === 0) return unindent(state, dispatch);
  const transaction = state.tr.deleteSelection();
  if (transaction.selection instanceof TextSelection) transaction.split(transaction.selection.from);
  dispatch?.(transaction.scrollIntoView());
  return true;
};

/** Lines that are indented or have a sign are points, and the others their headlines. */
function plainSlice(text: string, caret: ResolvedPos): Slice {
  const lines = readPlainList(
    text.split(/\r\n?|\n/).filter((line) => line.trim()),
    caret,
  );
  if (!lines[0]) return Slice.empty;
  const depths = lines.map(({ indent, isMarked }) => 2 * indent + Number(isMarked));
  const least = depths.toSorted((a, b) => a - b)[0];
  const isFlat = depths.every((depth) => depth === least);
  // An outline always begins with a headline.
  const isStart = caret.index(0) === 0;
  const flatType = isStart ? headline : lines[0].isMarked ? paragraph : caret.parent.type;
  const nodes = lines.map((line, index) => {
    const isHeadline = depths[index] === least || (isStart && index === 0);
    const type = isFlat ? flatType : isHeadline ? headline : paragraph;
    return type.create(null, line.text ? outlineSchema.text(line.text) : []);
  });
  return new Slice(Fragment.from(nodes), 1, 1);
}

const pasting = new Plugin({
  props: {
    clipboardTextParser: plainSlice,
    // An empty line becomes what the first of the lines is.
    transformPasted: (slice, { state }, isPlain) =>
      isPlain && state.selection.$from.parent.content.size === 0 ? new Slice(slice.content, 0, slice.openEnd) : slice,
  },
});

const emptyNode = new Plugin({
  props: {
    decorations({ doc, selection: { $from } }) {
      if ($from.depth === 0 || $from.parent.childCount > 0) return undefined;
      return DecorationSet.create(doc, [Decoration.node($from.before(), $from.after(), { class: "empty-node" })]);
    },
  },
});

const keys = { Enter: enter, Tab: indent, "Shift-Tab": unindent, "Mod-z": undo, "Mod-y": redo, "Mod-Shift-z": redo };

/** As a rich text, in which the points are items of lists. */
export function outlineText(doc: Node): string {
  const lines = doc.children.map(({ type, textContent }) => {
    const line = `<p>${textContent.replaceAll("&", "&amp;").replaceAll("<", "&lt;")}</p>`;
    return type === headline ? line : `<ul><li>${line}</li></ul>`;
  });
  return lines.join("");
}

export function outlineFromText(html: string): Node {
  const { body } = new DOMParser().parseFromString(html, "text/html");
  const lines = [...body.querySelectorAll("p")].map((line, index) => {
    const type = index > 0 && line.closest("li") ? "paragraph" : "headline";
    return outlineSchema.node(type, null, line.textContent ? outlineSchema.text(line.textContent) : []);
  });
  return outlineSchema.node("doc", null, lines);
}

/** From what was saved; an empty one where that can't be read. */
export function outlineState(saved: unknown): EditorState {
  const config = { schema: outlineSchema, plugins: [keymap(keys), keymap(baseKeymap), history(), pasting, emptyNode] };
  try {
    const state = EditorState.fromJSON(config, saved);
    state.doc.check();
    return state;
  } catch {
    return EditorState.create(config);
  }
}
