import { toggleChecked } from "app/text/editor/commands";
import { Plugin } from "prosemirror-state";

/** A press on an item's box ticks it, and links are text to write in. */
export const pointer = () =>
  new Plugin({
    props: {
      handleDOMEvents: {
        mousedown(view, event) {
          // The paragraph fills its item but for the box.
          const item = event.target as Element;
          if (event.button !== 0 || !item.matches("ul[data-checked] > li") || !item.firstChild) return false;
          event.preventDefault();
          return toggleChecked(view.posAtDOM(item.firstChild, 0))(view.state, view.dispatch);
        },
        click(_view, event) {
          if ((event.target as Element).closest("a")) event.preventDefault();
        },
      },
    },
  });
