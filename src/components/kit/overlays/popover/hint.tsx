import { controlOf, joinTabOrder } from "components/kit/overlays/popover/hint-keys";
import { type Placement, placeHint } from "components/kit/overlays/popover/hint-place";
import { themeAround } from "components/kit/overlays/popover/theme";
import { Portal } from "components/kit/overlays/portal/views";
import { classes } from "headless/attributes";
import { isFocusReturning } from "headless/focus/return";
import { useLingering } from "headless/frames";
import { listen } from "headless/listen";
import { follow } from "headless/positioning/geometry";
import { useEventCallback, useMergedRefs } from "headless/refs";
import { useWindow } from "headless/window";
import { cloneElement, isValidElement, useEffect, useId, useLayoutEffect, useRef, useState } from "react";
import type { Children, ClassName, Ref, Style, View } from "views";
import "./hint.css";

const HIDE_DELAY = 50;

export interface HintProps {
  /** What it belongs to. */
  readonly children: Children;
  /** bottom */
  readonly placement?: Placement;
  /** ms before it shows; it goes after 50 */
  readonly delay?: number;
  /** px from the anchor, 12; negative: over it */
  readonly distance?: number;
  /** px along the anchor's edge, 0 */
  readonly offset?: number;
  /** px, 400 */
  readonly maxWidth?: number;
  /** common; the last two for the dark screens of presenting and recording */
  readonly theme?: "common" | "large" | "studio" | "studio-big-dark";
  /** true */
  readonly arrow?: boolean;
  readonly disabled?: boolean;
  /** Decides alone when given. */
  readonly visible?: boolean;
  /** The pointer may move into it: for links and buttons. */
  readonly interactive?: boolean;
  /** true */
  readonly hideOnClick?: boolean;
  /** Beside the anchor, so that it scrolls and clips with it; the body of the anchor's document */
  readonly appendTo?: "parent";
  /** ms of the two animations */
  readonly duration?: readonly [show: number, hide: number];
  /** Above menus. */
  readonly onTop?: boolean;
  readonly className?: ClassName;
  /** Of the span around an anchor that is no single element. */
  readonly targetClassName?: ClassName;
  readonly targetStyle?: Style;
  readonly onShow?: () => void;
  readonly onClose?: () => void;
}

type PopoverProps = HintProps & { readonly content: Children; readonly trigger?: "mouseenter" };

/** A hint never lies over its anchor's own menu. */
function hasOpenMenu(anchor: Element): boolean {
  return (anchor.closest(".popover-target.active") ?? anchor.querySelector(".popover-target.active")) !== null;
}

/** The focus that comes back out of a hint, a menu or a dialog doesn't ask for the hint again. */
function asksByKeyboard({ target, relatedTarget }: FocusEvent): boolean {
  const comesBack = isFocusReturning() || (relatedTarget as Element | null)?.closest(".hint.leaving");
  return !comesBack && (target as Element).matches(":focus-visible");
}

/** Whether pointer or focus ask for the hint, and the way to say so after a delay. */
function useWanted(anchor: HTMLElement | null, { delay = 150, hideOnClick = true, trigger, disabled }: PopoverProps) {
  const view = useWindow();
  const [wanted, setWanted] = useState(false);
  const timer = useRef(0);
  const want = useEventCallback((next: boolean, ms: number) => {
    view.clearTimeout(timer.current);
    timer.current = view.setTimeout(() => setWanted(next), ms);
  });

  useEffect(() => {
    if (!anchor || disabled) return;
    let forget = () => {};
    function leave(): void {
      forget();
      want(false, HIDE_DELAY);
    }
    // No "mouseleave" comes to an anchor that is put elsewhere in the document, as when a list changes its order.
    const mouseover = ({ target }: MouseEvent) => anchor.contains(target as Node) || leave();
    const stop = listen(anchor, {
      mouseenter() {
        if (hasOpenMenu(anchor)) return;
        want(true, delay);
        forget();
        forget = listen(anchor.ownerDocument, { mouseover }, { capture: true });
      },
      mouseleave: leave,
      focusin: (event) => !trigger && asksByKeyboard(event) && want(true, delay),
      focusout: () => !anchor.matches(":hover") && want(false, HIDE_DELAY),
      click: () => hideOnClick && want(false, 0),
    });
    return () => {
      stop();
      forget();
      view.clearTimeout(timer.current);
      setWanted(false);
    };
  }, [anchor, disabled, delay, hideOnClick, trigger, want, view]);

  useEffect(() => {
    if (!wanted || !anchor) return;
    return listen(
      anchor.ownerDocument,
      { keydown: ({ key }) => key === "Escape" && want(false, 0) },
      { capture: true },
    );
  }, [wanted, anchor, want]);
  return [wanted, want] as const;
}

function describe(anchor: HTMLElement, id: string): (() => void) | undefined {
  const control = controlOf(anchor);
  if (control.hasAttribute("aria-describedby")) return undefined;
  control.setAttribute("aria-describedby", id);
  return () => control.removeAttribute("aria-describedby");
}

interface BoxProps extends PopoverProps {
  readonly anchor: HTMLElement;
  readonly leaving: boolean;
  readonly ms: number;
  readonly want: (shown: boolean, ms: number) => void;
}

const HintBox: View<BoxProps> = (props) => {
  const { anchor, placement = "bottom", distance = 12, offset = 0, theme = "common", arrow = true, want } = props;
  const box = useRef<HTMLDivElement>(null);
  const id = useId();
  useLayoutEffect(() => {
    const hint = box.current;
    if (hint) return follow(anchor, hint, () => placeHint(anchor, hint, placement, distance, offset));
  }, [anchor, placement, distance, offset]);
  useEffect(() => describe(anchor, id), [anchor, id]);
  const reachable = props.interactive && !props.leaving;
  useEffect(() => (reachable && box.current ? joinTabOrder(anchor, box.current) : undefined), [reachable, anchor]);
  useEffect(() => {
    const stay = () => want(true, 0);
    const go = () => want(false, HIDE_DELAY);
    // Not React's events: those come before the anchor's "mouseleave", which would then have the last word.
    if (box.current) return listen(box.current, { mouseenter: stay, mouseleave: go, focusin: stay, focusout: go });
  }, [want]);

  const style: Style = {
    "--max-width": `${props.maxWidth ?? 400}px`,
    "--distance": `${distance}px`,
    "--fade": `${props.ms}ms`,
  };
  return (
    <div
      ref={box}
      id={id}
      role="tooltip"
      data-floating
      data-theme={themeAround(anchor)}
      className={classes("hint floating", theme, props.className, [
        !arrow && "no-arrow",
        props.interactive && "interactive",
        props.onTop && "on-top",
        props.leaving && "leaving",
      ])}
      style={style}
    >
      {props.content}
    </div>
  );
};

/** Something that floats beside its child while the pointer or the focus is there; after 150 ms. */
export const Popover: View<PopoverProps> = (props) => {
  const { children, duration: [showMs, hideMs] = [160, 80] } = props;
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [wanted, want] = useWanted(anchor, props);
  const shown = !props.disabled && (props.visible ?? wanted);
  const present = useLingering(shown, hideMs);

  const onShow = useEventCallback(() => props.onShow?.());
  const onClose = useEventCallback(() => props.onClose?.());
  useEffect(() => {
    if (!shown) return;
    onShow();
    return onClose;
  }, [shown, onShow, onClose]);

  const element = isValidElement<{ ref?: Ref }>(children) && typeof children.type === "string" ? children : undefined;
  const ref = useMergedRefs<HTMLElement>(setAnchor, element?.props.ref);
  const box = present && anchor && (
    <HintBox {...props} anchor={anchor} leaving={!shown} ms={shown ? showMs : hideMs} want={want} />
  );
  return (
    <>
      {element ? (
        cloneElement(element, { ref })
      ) : (
        <span ref={ref} className={classes("hint-target", props.targetClassName)} style={props.targetStyle}>
          {children}
        </span>
      )}
      {box && props.appendTo !== "parent" ? <Portal document={anchor.ownerDocument}>{box}</Portal> : box}
    </>
  );
};

interface TooltipText {
  readonly label?: Children;
  /** Above the label. */
  readonly title?: Children;
  /** Keys with blanks between them, each drawn as a cap: "⌘ k" on macOS, "Ctrl k" elsewhere. */
  readonly shortcut?: string;
}

export const TooltipContent: View<TooltipText> = ({ label, title, shortcut }) => {
  if (shortcut) {
    return (
      <div className="tooltip-shortcut">
        <span className="tooltip-shortcut-title">{label}</span>
        {shortcut
          .trim()
          .split(/\s+/)
          .map((key, index) => (
            <span key={index} className="tooltip-shortcut-hint">
              {key}
            </span>
          ))}
      </div>
    );
  }
  return (
    <>
      {title && <div className="hint-title">{title}</div>}
      {label}
    </>
  );
};

/** A hint; after 350 ms, not on focus. */
export const Tooltip: View<HintProps & TooltipText> = ({ label, title, shortcut, delay = 350, disabled, ...hint }) => (
  <Popover
    {...hint}
    trigger="mouseenter"
    delay={delay}
    disabled={disabled || !(label || title || shortcut)}
    content={<TooltipContent label={label} title={title} shortcut={shortcut} />}
  />
);
