/*
 * Draws a dialog through a portal and keeps its focus, keys and ARIA attributes in step with
 * `open`. With a backdrop it is modal and the trap holds the focus; with `backdrop` false it takes
 * the focus on opening and gives it back later. Titles and descriptions inside reach it through a
 * context: they announce their ids from layout effects, and the state this sets becomes the
 * labelling attributes of the dialog element.
 */
import { render } from "headless/attributes";
import { mergeHandlers, useFocusTrap } from "headless/focus";
import { useReturnFocus } from "headless/focus/return";
import { focusFirst } from "headless/focus/trap";
import { uniqueId } from "headless/id";
import { dismissTopLayer, useDismissLayer } from "headless/layers";
import { Portal } from "headless/portal";
import { useMergedRefs } from "headless/refs";
import { Tag } from "headless/tag";
import { Transition, TransitionChild, type TransitionClasses } from "headless/transition";
import {
  createContext,
  type KeyboardEvent,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import type { Attributes, Ref, Render, View } from "views";
import "./styles.css";

type DialogLayer = Attributes & { readonly transition?: TransitionClasses };
type Announce = (id: string) => () => void;

const DialogContext = createContext<{ open: boolean; title: Announce; description: Announce } | undefined>(undefined);

/** The ids that parts inside have announced, as an ARIA attribute takes them. */
function useAnnouncedIds(): readonly [ids: string | undefined, announce: Announce] {
  const [ids, setIds] = useState<readonly string[]>([]);
  // Must keep its identity: the layout effect in useDialogText depends on it, and a new function
  // on each render would withdraw and announce the id again, setting state without end.
  const announce = useCallback((id: string) => {
    setIds((known) => [...known, id]);
    return () => setIds((known) => known.filter((other) => other !== id));
  }, []);
  // With "a" and "b" announced this gives "a b"; with none, the empty string turns into undefined,
  // which leaves the attribute out.
  return [ids.join(" ") || undefined, announce];
}

interface DialogProps extends Attributes {
  readonly open: boolean;
  readonly onClose?: (reason: "esc" | "backdrop") => void;
  /** After the leave transitions. */
  readonly onClosed?: () => void;
  readonly onOpened?: () => void;
  readonly defaultFocus?: Ref;
  /** false: none, and the page stays within reach */
  readonly backdrop?: DialogLayer | false;
  readonly content?: DialogLayer;
  /** true */
  readonly unmount?: boolean;
}

/** Asks to be closed, never closes itself. Drawn in the element "modals" of its window. */
export const Dialog: View<DialogProps> = (props) => {
  const {
    open,
    onClose,
    onClosed,
    onOpened,
    defaultFocus,
    backdrop = {},
    content,
    unmount = true,
    ref,
    children,
    ...rest
  } = props;
  const element = useRef<HTMLElement>(null);
  const [titleId, title] = useAnnouncedIds();
  const [descriptionIds, description] = useAnnouncedIds();
  // A callback ref can't be read, so only an object ref can say where the focus starts.
  const initialFocus = (typeof defaultFocus === "object" && defaultFocus) || undefined;
  const modal = open && backdrop !== false;
  const modeless = open && !modal;

  useDismissLayer(open, () => onClose?.("esc"), "dialog");
  // The trap honours autofocus only if the dialog is modal from its first render on. One that was
  // rendered closed before goes to `defaultFocus`, else to its first tab stop.
  useFocusTrap(element, { enabled: modal, initialFocus });
  // For a modal dialog the trap returns the focus itself, so this covers the modeless case alone.
  // It notes the origin while rendering, before the effect below moves the focus.
  useReturnFocus(element, modeless);
  useEffect(() => {
    if (modeless && element.current) focusFirst(element.current, initialFocus?.current);
  }, [modeless, initialFocus]);

  // React events bubble through a portal to the components around it, so without the stop a key
  // pressed here would also reach the handlers of whatever renders the dialog.
  function keyDown(event: KeyboardEvent<HTMLElement>): void {
    dismissTopLayer(event.nativeEvent, event.currentTarget.ownerDocument);
    event.stopPropagation();
  }

  // A caller's `rest` can replace the role and ARIA attributes, but class names, refs and key
  // handlers are merged.
  return (
    <Portal>
      <Transition
        as="div"
        role="dialog"
        tabIndex={-1}
        aria-modal={modal || undefined}
        aria-labelledby={titleId}
        aria-describedby={descriptionIds}
        {...rest}
        className={["hac-dialog", rest.className].flat()}
        ref={useMergedRefs(element, ref)}
        show={open}
        appear
        visibility={unmount ? "none" : "hidden"}
        onEnter={onOpened}
        onLeft={onClosed}
        onKeyDown={mergeHandlers(rest.onKeyDown, keyDown)}
      >
        {backdrop && (
          <Layer
            {...backdrop}
            name="hac-dialog-backdrop"
            aria-hidden
            onClick={mergeHandlers(() => onClose?.("backdrop"), backdrop.onClick)}
          />
        )}
        <Layer {...content} name="hac-dialog-content">
          <DialogContext value={{ open, title, description }}>{children}</DialogContext>
        </Layer>
      </Transition>
    </Portal>
  );
};

/** A layer without a transition of its own stays until the dialog goes. */
const Layer: View<DialogLayer & { name: string }> = ({ name, transition, ...rest }) => {
  const className = [name, rest.className].flat();
  if (!transition) return <Tag {...rest} className={className} />;
  return <TransitionChild as="div" {...rest} {...transition} className={className} />;
};

type TextProps = Omit<Attributes, "children"> & { readonly as?: string; readonly children?: Render<boolean> };

function useDialogText(role: "title" | "description", prefix: string, { id, children, ...rest }: TextProps) {
  const dialog = useContext(DialogContext);
  if (!dialog) throw new Error(`A dialog's ${role} must stand inside a Dialog.`);
  const [ownId] = useState(() => uniqueId(prefix));
  const announce = dialog[role];
  // A layout effect, so that the dialog has its label before the browser paints. The cleanup
  // withdraws the id on unmount or when `id` changes.
  useLayoutEffect(() => announce(id ?? ownId), [announce, id, ownId]);
  return { ...rest, id: id ?? ownId, children: render(children, dialog.open) };
}

/** Names the dialog it stands in. */
export const DialogTitle: View<TextProps> = (props) => (
  <Tag as="h2" {...useDialogText("title", "dialog-overlay-title-", props)} />
);

/** Describes the dialog it stands in. */
export const DialogDescription: View<TextProps> = (props) => (
  <Tag as="p" {...useDialogText("description", "hac-dialog-description-", props)} />
);
