import { toggleChecked } from "app/text/editor/commands";
import { Plugin } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";

/** Places on the page as the element has them, which may be scaled and turned. */
function toElement(element: Element): DOMMatrix {
  const matrix = new DOMMatrix();
  for (let around: Element | null = element; around; around = around.parentElement)
    matrix.preMultiplySelf(new DOMMatrix(getComputedStyle(around).transform));
  return matrix.inverse();
}

/** An item's box is no element of its own: it is drawn before the first letter, and about as wide as a line is high. */
function isOnBox(view: EditorView, paragraph: Element, { clientX, clientY }: MouseEvent): boolean {
  const { left, right, top, bottom } = view.coordsAtPos(view.posAtDOM(paragraph, 0), -1);
  const { a, b, c, d } = toElement(paragraph);
  const fromStart = new DOMPoint(clientX - (left + right) / 2, clientY - (top + bottom) / 2);
  const { x, y } = fromStart.matrixTransform({ a, b, c, d });
  const size = 1.2 * Number.parseFloat(getComputedStyle(paragraph).fontSize);
  const before = paragraph.matches(":dir(rtl)") ? x : -x;
  // Above the first line an item has nothing else, and beside large letters the box lies higher.
  return before >= 0 && before <= size && y <= size / 2;
}

/** A press on an item's box ticks it, and links are text to write in. */
export const pointer = () =>
  new Plugin({
    props: {
      handleDOMEvents: {
        mousedown(view, event) {
          const paragraph = (event.target as Element).closest("ul[data-checked] > li")?.firstElementChild;
          if (event.button !== 0 || !paragraph || !isOnBox(view, paragraph, event)) return false;
          event.preventDefault();
          return toggleChecked(view.posAtDOM(paragraph, 0))(view.state, view.dispatch);
        },
        click(_view, event) {
          if ((event.target as Element).closest("a")) event.preventDefault();
        },
      },
    },
  });
