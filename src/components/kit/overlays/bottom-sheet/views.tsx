/*
 * Opens a modal list of actions when its target is clicked. BottomSheet holds the open state and
 * mounts Sheet only while that is true, so the effects in Sheet start with the opening and are
 * undone on closing. The dismiss layer, a popstate event, a click on the backdrop and a chosen
 * item all end in the same close callback, which unmounts the sheet.
 */
import { t } from "app/services/l10n";
import { Portal } from "components/kit/overlays/portal/views";
import { classes } from "headless/attributes";
import { useDoubleClickGuard } from "headless/double-click";
import { takeFocus } from "headless/focus/elements";
import { useTrap } from "headless/focus/trap";
import { useDismissLayer } from "headless/layers";
import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import { isMobileDevice } from "lib/navigator";
import { useEffect, useRef, useState } from "react";
import type { Children, ClassName, View } from "views";
import "./styles.css";

/**
 * An entry with an empty label draws no button, yet still counts for the keys: with the first of
 * three left out, the others are item-1 and item-2.
 */
type Items = readonly { readonly label?: Children; readonly className?: ClassName; readonly onClick: () => void }[];

const Sheet: View<{ items: Items; close: () => void }> = ({ items, close }) => {
  const view = useWindow();
  const { body } = view.document;
  const sheet = useRef<HTMLDivElement>(null);
  useDismissLayer(true, close, "dialog");
  useTrap(sheet, takeFocus, {});
  useDoubleClickGuard(true);
  // The popstate effect depends on this instead of close, which is a new function at each render
  // of BottomSheet.
  const leave = useEventCallback(close);
  // The phone's own way back.
  useEffect(() => listen(view, { popstate: leave }), [view, leave]);
  useEffect(() => {
    if (!isMobileDevice()) return;
    body.style.overflowY = "hidden";
    return () => {
      body.style.overflowY = "scroll";
    };
  }, [body]);

  return (
    <Portal>
      {/* The second half of the double click that has opened it closes nothing. */}
      <div className="bottom-sheet-overlay dim" aria-hidden="true" onClick={({ detail }) => detail < 2 && close()} />
      <div ref={sheet} className="bottom-sheet" role="dialog" aria-modal="true" aria-label={t("kit/options")}>
        {items.map(
          ({ label, className, onClick }, position) =>
            label && (
              <button
                key={`item-${position}`}
                type="button"
                className={classes("bottom-sheet-item", className)}
                onClick={() => {
                  // Closing comes first, so it is already queued if onClick throws.
                  close();
                  onClick();
                }}
              >
                {label}
              </button>
            ),
        )}
      </div>
    </Portal>
  );
};

/** A menu from the lower edge, for phones. onButtonClick is called in place of opening. */
export const BottomSheet: View<{ button: Children; items: Items; onButtonClick?: () => void }> = ({
  button,
  items,
  onButtonClick,
}) => {
  // Stays as it is when onButtonClick takes the click, so no sheet is mounted then.
  const [open, setOpen] = useState(false);
  return (
    <>
      <div
        role="none"
        className="bottom-sheet-target"
        onClick={() => (onButtonClick ? onButtonClick() : setOpen(true))}
      >
        {button}
      </div>
      {open && <Sheet items={items} close={() => setOpen(false)} />}
    </>
  );
};
