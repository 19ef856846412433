/*
 * Plays classes on an element when it is shown or hidden, and keeps it in the page until it and
 * the transitions nested in it have left. Transition passes show and appear down; each
 * TransitionChild plays its own run and enters itself in its parent's subtree and its own. When
 * the last member of a subtree has left, gone hides the element and tells the parent, so leaving
 * is completed from the inside out.
 */
import { classes } from "headless/attributes";
import { useEventCallback, useMergedRefs } from "headless/refs";
import { hiddenUnless, OpenContext, Tag } from "headless/tag";
import { type Run, runTransition } from "headless/transition/run";
import {
  cloneElement,
  createContext,
  isValidElement,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import type { Attributes, View } from "views";

/** Classes with blanks between them: throughout, at the start, at the end. */
export interface TransitionClasses {
  readonly enter?: string;
  readonly enterFrom?: string;
  readonly enterTo?: string;
  readonly leave?: string;
  readonly leaveFrom?: string;
  readonly leaveTo?: string;
}

export interface TransitionProps extends Attributes, TransitionClasses {
  /** What stays once it has left: nothing, the hidden element, its room too; hidden */
  readonly visibility?: "none" | "hidden" | "invisible";
  /** Without it the single child itself moves. */
  readonly as?: string;
  readonly onEnter?: () => void;
  readonly onEntered?: () => void;
  readonly onLeave?: () => void;
  /** With everything inside it. */
  readonly onLeft?: () => void;
}

/** Who in a subtree has yet to leave: its top, and the transitions nested in it. */
function createSubtree(onEmpty: () => void) {
  const present = new Set<object>();
  return {
    add: (member: object) => void present.add(member),
    remove(member: object): void {
      // Removing what is no longer in the set does nothing, so onEmpty is called once each time
      // the set empties.
      if (present.delete(member) && present.size === 0) onEmpty();
    },
  };
}

const RootContext = createContext<{ readonly show: boolean; readonly appear: boolean } | undefined>(undefined);
const SubtreeContext = createContext<ReturnType<typeof createSubtree> | undefined>(undefined);

/** show: as the popover around it when absent; appear: enters on the first rendering too. */
export const Transition: View<TransitionProps & { show?: boolean; appear?: boolean }> = ({
  show,
  appear,
  ...child
}) => {
  const open = useContext(OpenContext);
  const rendered = useRef(false);
  // False during the first rendering only: what is shown from the start stands there without
  // entering, while children that are added later do enter.
  useEffect(() => {
    rendered.current = true;
  }, []);
  return (
    <RootContext value={{ show: show ?? open, appear: appear || rendered.current }}>
      <SubtreeContext value={undefined}>
        <TransitionChild {...child} />
      </SubtreeContext>
    </RootContext>
  );
};

/** Moves with the Transition around it, which waits for it to leave. */
export const TransitionChild: View<TransitionProps> = (props) => {
  const { enter, enterFrom, enterTo, leave, leaveFrom, leaveTo, onEnter, onEntered, onLeave, onLeft, ...look } = props;
  const root = useContext(RootContext);
  if (!root) throw new Error("A TransitionChild must stand inside a Transition.");
  const { show, appear } = root;
  const parent = useContext(SubtreeContext);
  const element = useRef<HTMLElement>(null);
  const run = useRef<Run>(undefined);
  // The direction last played. Shown without appear it starts as true, so nothing plays; with
  // appear it starts as false, so the first layout effect enters. What starts hidden plays no
  // leaving.
  const direction = useRef(show && !appear);
  const [left, setLeft] = useState(!show);
  // Set while rendering, so the element is back in the page before the layout effect plays on it.
  if (show && left) setLeft(false);

  const gone = useEventCallback(() => {
    setLeft(true);
    parent?.remove(element);
    onLeft?.();
  });
  const [subtree] = useState(() => createSubtree(gone));
  const entered = useEventCallback(() => onEntered?.());

  const play = useEventCallback(() => {
    // Has to be read before the cancel, after which a run no longer counts as moving. A run broken
    // off midway lets the next one start from the present look instead of jumping to its first
    // step.
    const immediate = run.current?.isMoving() ?? false;
    run.current?.cancel();
    (show ? onEnter : onLeave)?.();
    const steps = show ? { base: enter, from: enterFrom, to: enterTo } : { base: leave, from: leaveFrom, to: leaveTo };
    // The element only takes itself out of its subtree. If it needs 100 ms and a nested one 300,
    // the set empties at 300, and only then is it gone.
    const done = show ? entered : () => subtree.remove(element);
    // Without an element to animate, the run counts as done at once.
    if (element.current) run.current = runTransition(element.current, steps, immediate, done);
    else done();
  });

  // Before the paint, so the first classes are on the element when it first shows. Effects of
  // nested children run earlier, but a child that leaves at once can't empty this subtree, since
  // the element itself is still in it.
  useLayoutEffect(() => {
    if (show) for (const tree of [parent, subtree]) tree?.add(element);
    // The effect also runs when just the parent changes, and then plays nothing.
    if (direction.current !== show) play();
    direction.current = show;
  }, [show, parent, subtree, play]);
  // A child that is taken out of the page never finishes its run, and its parent would wait for it
  // forever.
  useEffect(
    () => () => {
      run.current?.cancel();
      parent?.remove(element);
    },
    [parent],
  );

  return (
    <SubtreeContext value={subtree}>
      <OpenContext value={!left}>
        <Moving {...look} left={left} ref={useMergedRefs(element, props.ref)} />
      </OpenContext>
    </SubtreeContext>
  );
};

const Moving: View<TransitionProps & { left: boolean }> = ({
  left,
  visibility = "hidden",
  as,
  ref,
  children,
  ...rest
}) => {
  // With a tag name, or with text or several children, a Tag is put around them; a single element
  // is cloned and moves itself.
  const child = !as && isValidElement<Attributes>(children) ? children : undefined;
  const refs = useMergedRefs(ref, child?.props.ref);
  // Stands after the hooks, which must run in each rendering.
  if (left && visibility === "none") return null;
  const style = { ...child?.props.style, ...rest.style };
  const shown =
    visibility === "invisible" && left
      ? { style: { ...style, visibility: "hidden" as const } }
      : hiddenUnless(!left, style);
  if (!child) {
    return (
      <Tag as={as} {...rest} {...shown} ref={refs}>
        {children}
      </Tag>
    );
  }
  // The clone may be a plain element that doesn't pass through Tag, so the classes are joined and
  // the test id is turned into its attribute here.
  const { testId, className, ...others } = rest;
  const named = {
    className: classes(child.props.className, className) || undefined,
    ...(testId && { "data-test-id": testId }),
  };
  return cloneElement(child, { ...others, ...named, ...shown, ref: refs });
};
