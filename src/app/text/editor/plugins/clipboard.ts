import { insertLink } from "app/text/editor/commands";
import { markType, schema } from "app/text/editor/schema";
import { tidyForeignHtml } from "app/text/foreign-markup";
import { readPlainList } from "app/text/plain-list";
import { BLACK, contrastColor, isFaint, toRgb } from "lib/color";
import type { Color } from "model/types";
import {
  DOMParser,
  Fragment,
  type Mark,
  type Node,
  type ParseOptions,
  type ResolvedPos,
  Slice,
} from "prosemirror-model";
import { Plugin } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";

/** With those marks of its words that have a place in this text. */
function filterMarks(fragment: Fragment, isKept: (mark: Mark) => boolean): Fragment {
  const filtered = (node: Node) =>
    node.isInline ? node.mark(node.marks.filter(isKept)) : node.copy(filterMarks(node.content, isKept));
  return Fragment.fromArray(fragment.content.map(filtered));
}

/** What the text's own words can be read on. */
const groundOf = ({ dom }: EditorView): Color => contrastColor(toRgb(getComputedStyle(dom).color) ?? BLACK);

function hasPlace({ type, attrs }: Mark, ground: Color): boolean {
  // The shorthand has been read as its single properties too, and would lie over later changes of them.
  if (type === markType("font")) return false;
  // Pages write their colour at every word, also the one that nobody chose: dark words vanish on a dark slide.
  return type !== markType("color") || !isFaint(attrs.color, ground);
}

const listAround = (caret: ResolvedPos) => (caret.depth > 2 ? caret.node(-2).type : undefined);

/** Empty lines stay. */
function plainSlice(text: string, context: ResolvedPos): Slice {
  const marks: readonly Mark[] = context.marks();
  const lines = text.replace(/\r?\n$/, "").split(/\r\n?|\n/);
  const shown = listAround(context) ? readPlainList(lines, context).map((line) => line.text) : lines;
  const paragraphs = shown.map((line) => schema.node("paragraph", null, line ? schema.text(line, marks) : []));
  return asItems(new Slice(Fragment.fromArray(paragraphs), 1, 1), context);
}

/** In a list each paragraph becomes an item. One item holds one paragraph, and would take the others under it. */
function asItems(slice: Slice, caret: ResolvedPos): Slice {
  const { content, openStart, openEnd } = slice;
  const list = listAround(caret);
  if (!list || content.childCount < 2 || !content.firstChild?.isTextblock) return slice;
  const items: Node[][] = [];
  for (const node of content.content) {
    if (node.isTextblock) items.push([node]);
    else items.at(-1)?.push(node);
  }
  const pasted = list.create(
    null,
    items.map((item) => schema.node("list_item", null, item)),
  );
  return new Slice(Fragment.from(pasted), openStart + 2, openEnd + 2);
}

class ClipboardParser extends DOMParser {
  /** What was copied in an editor is still to be cut to the selected part. */
  override parseSlice(dom: HTMLElement, options: ParseOptions = {}): Slice {
    const slice = super.parseSlice(dom, options);
    return options.context && !dom.querySelector("[data-pm-slice]") ? asItems(slice, options.context) : slice;
  }
}

/** Foreign markup is read in an inert document, and only what the schema knows comes out of it. */
export const clipboard = () =>
  new Plugin({
    props: {
      clipboardTextSerializer: ({ content }) => content.textBetween(0, content.size, "\n"),
      clipboardTextParser: plainSlice,
      clipboardParser: new ClipboardParser(schema, DOMParser.fromSchema(schema).rules),
      transformPastedHTML: (html) => (html.includes("data-pm-slice") ? html : tidyForeignHtml(html)),
      transformPasted({ content, openStart, openEnd }, view) {
        const ground = groundOf(view);
        const known = filterMarks(content, (mark) => hasPlace(mark, ground));
        return asItems(new Slice(known, openStart, openEnd), view.state.selection.$from);
      },
      handlePaste(view, { clipboardData }) {
        const text = clipboardData?.getData("text/plain").trim() ?? "";
        const isRich = view.state.selection.empty && clipboardData?.types.includes("text/html");
        return !isRich && !/\s/.test(text) && insertLink(text)(view.state, view.dispatch);
      },
    },
  });
