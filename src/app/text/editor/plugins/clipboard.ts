import { insertLink } from "app/text/editor/commands";
import { markType, schema } from "app/text/editor/schema";
import { tidyForeignHtml } from "app/text/foreign-markup";
import { Fragment, type Mark, type Node, type ResolvedPos, Slice } from "prosemirror-model";
import { Plugin } from "prosemirror-state";

/** The shorthand has been read as its single properties too, and would lie over later changes of them. */
function withoutShorthand(fragment: Fragment): Fragment {
  const bare = (node: Node) =>
    node.isInline ? node.mark(markType("font").removeFromSet(node.marks)) : node.copy(withoutShorthand(node.content));
  return Fragment.fromArray(fragment.content.map(bare));
}

/** Empty lines stay. */
function plainSlice(text: string, context: ResolvedPos): Slice {
  const marks: readonly Mark[] = context.marks();
  const lines = text.replace(/\r?\n$/, "").split(/\r\n?|\n/);
  const paragraphs = lines.map((line) => schema.node("paragraph", null, line ? schema.text(line, marks) : []));
  return new Slice(Fragment.fromArray(paragraphs), 1, 1);
}

/** Foreign markup is read in an inert document, and only what the schema knows comes out of it. */
export const clipboard = () =>
  new Plugin({
    props: {
      clipboardTextSerializer: ({ content }) => content.textBetween(0, content.size, "\n"),
      clipboardTextParser: plainSlice,
      transformPastedHTML: (html) => (html.includes("data-pm-slice") ? html : tidyForeignHtml(html)),
      transformPasted: ({ content, openStart, openEnd }) => new Slice(withoutShorthand(content), openStart, openEnd),
      handlePaste(view, { clipboardData }) {
        const text = clipboardData?.getData("text/plain").trim() ?? "";
        const isRich = view.state.selection.empty && clipboardData?.types.includes("text/html");
        return !isRich && !/\s/.test(text) && insertLink(text)(view.state, view.dispatch);
      },
    },
  });
