import { attributes } from "headless/attributes";
import { useEventCallback } from "headless/refs";
import { windowOf } from "headless/window";
import { useLayoutEffect, useRef, useState } from "react";
import type { Attributes, Children, View } from "views";
import "./styles.css";

interface Entry {
  readonly id: string;
  readonly content: Children;
  /** Absent: it was there from the start and doesn't move. */
  readonly phase?: "appear" | "enter" | "exit";
}

interface Timing {
  readonly animation: string;
  /** ms */
  readonly timeout: number;
}

type GroupProps = Omit<Attributes<HTMLDivElement>, "children"> & Timing;

/** The wanted entries, and in their old places those that are leaving, with what they showed last. */
function withLeaving(shown: readonly Entry[], wanted: readonly Entry[]): readonly Entry[] {
  const before = new Map(shown.map((entry) => [entry.id, entry]));
  const next = wanted.map((entry): Entry => {
    const old = before.get(entry.id);
    return { ...entry, phase: old && old.phase !== "exit" ? old.phase : "enter" };
  });
  const staying = new Set(wanted.map(({ id }) => id));
  shown.forEach((entry, index) => {
    if (!staying.has(entry.id)) next.splice(index, 0, { ...entry, phase: "exit" });
  });
  return next;
}

const Item: View<Entry & Timing & { onLeft: () => void }> = ({ content, phase, animation, timeout, onLeft }) => {
  const wrapper = useRef<HTMLDivElement>(null);
  const left = useEventCallback(onLeft);
  useLayoutEffect(() => {
    if (!phase || !wrapper.current) return;
    const view = windowOf(wrapper.current);
    const moving = [...wrapper.current.children];
    const names = [`${animation}-${phase}`, `${animation}-${phase}-active`];
    for (const name of names) {
      for (const element of moving) element.classList.add(name);
      // Reading the layout makes each step's look count, for style sheets that use transitions.
      moving[0]?.getBoundingClientRect();
    }
    const clear = () => {
      for (const element of moving) element.classList.remove(...names);
    };
    const timer = view.setTimeout(phase === "exit" ? left : clear, timeout);
    return () => {
      view.clearTimeout(timer);
      clear();
    };
  }, [phase, animation, timeout, left]);
  return (
    <div ref={wrapper} className="transition-item" inert={phase === "exit"}>
      {content}
    </div>
  );
};

const Group: View<GroupProps & { entries: readonly Entry[] }> = ({ entries, animation, timeout, style, ...rest }) => {
  const [state, setState] = useState({ entries, shown: entries });
  if (state.entries !== entries) setState({ entries, shown: withLeaving(state.shown, entries) });
  const remove = (id: string) => setState((now) => ({ ...now, shown: now.shown.filter((entry) => entry.id !== id) }));
  const timed = { "--transition-time": `${timeout}ms`, ...style };
  return (
    <div
      {...attributes(rest, `transition-group transition-group-${animation} transition-group-${timeout}`)}
      style={timed}
    >
      {state.shown.map((entry) => (
        <Item key={entry.id} {...entry} animation={animation} timeout={timeout} onLeft={() => remove(entry.id)} />
      ))}
    </div>
  );
};

/**
 * When the id changes, the old child leaves while the new one enters.
 * Names: modal, fade, cross-fade, scale-up, dashboard-transition.
 */
export const Transition: View<GroupProps & { id: string; children?: Children }> = ({ id, children, ...group }) => (
  <Group
    {...group}
    className={["transition-swap", group.className].flat()}
    entries={children ? [{ id, content: children, phase: "appear" }] : []}
  />
);

/** Items of the first rendering don't move; later ones enter, removed ones leave. */
export function TransitionList<Item extends { readonly id: string }>({
  items,
  itemView,
  ...group
}: GroupProps & { readonly items: readonly Item[]; readonly itemView: (item: Item) => Children }) {
  return <Group {...group} entries={items.map((item) => ({ id: item.id, content: itemView(item) }))} />;
}
