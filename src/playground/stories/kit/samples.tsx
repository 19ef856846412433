import { printValue } from "playground/playbook/print";
import { useState } from "react";
import type { Attributes, Children, View } from "views";
import "./styles.css";

declare module "store/registry" {
  interface Popovers {
    [name: `story/${string}`]: {};
  }
  interface Modals {
    [id: `story/${string}`]: {};
  }
}

export const ignore = () => {};

/** A control in each of its states, for `States`. */
export function inEveryState(sample: (state: { className?: string; disabled?: boolean }) => Children) {
  return {
    "at rest": sample({}),
    pointer: sample({ className: "hovered" }),
    pressed: sample({ className: "pressed" }),
    focus: sample({ className: "focused" }),
    off: sample({ disabled: true }),
  };
}

const KEPT_REPORTS = 40;

/** Shows what a component tells its caller: `report("change")` is a callback that writes "change 12". */
export function useReports() {
  const [lines, setLines] = useState<readonly string[]>([]);
  const report =
    (what: string) =>
    (...values: readonly unknown[]) => {
      const words = values
        .filter((value) => value !== undefined)
        .map((value) => (typeof value === "string" ? value : printValue(value)));
      setLines((old) => [...old, [what, ...words].join(" ")].slice(-KEPT_REPORTS));
    };
  const reports = <output className="story-reports">{lines.join(" · ") || "Nothing reported yet"}</output>;
  return { report, reports };
}

/** Holds a value for a sample, so that it can be tried out. */
export function Keep<Value>({
  first,
  children,
}: {
  first: Value;
  children: (value: Value, set: (value: Value) => void) => Children;
}) {
  const [value, set] = useState(first);
  return children(value, set);
}

/** A dark ground, as presenting and recording have it. */
export const OnDark: View<{ children: Children }> = ({ children }) => (
  <div data-theme="pro" className="story-row story-dark">
    {children}
  </div>
);

/** What floats, lying still in the page. */
export const Still: View<Pick<Attributes, "children">> = ({ children }) => (
  <div className="popover story-still">{children}</div>
);

export const people = [
  "Mira Sato",
  "Tomás Reyes",
  "Jonas Lindqvist-Okafor",
  "Nadia Brandt",
  "Leon Achterberg",
  "Ada Kowal",
].map((name, index) => ({ id: String(index), name, team: index % 2 ? "Timetables" : "Sleeping cars" }));
export type Person = (typeof people)[number];

const LANDSCAPES = [
  ["#ffc9a8", "#ee4b26", "#0f3b35"],
  ["#cfe6d6", "#ffb326", "#2f6f62"],
  ["#0f3b35", "#fff1dc", "#ee4b26"],
];

/** A picture that needs no network. */
export function landscape(number: number): string {
  const [sky, sun, land] = LANDSCAPES[number % LANDSCAPES.length] ?? [];
  const shapes = `<path d="M0 0h320v180H0z" fill="${sky}"/><circle cx="${90 + ((number * 70) % 160)}" cy="92" r="36" fill="${sun}"/><path d="M0 124q80-36 160-4t160-8v68H0z" fill="${land}"/>`;
  return `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180">${shapes}</svg>`)}`;
}

/** One sample for each of the names, for `States`. */
export function each<Name extends string>(names: readonly Name[], sample: (name: Name) => Children) {
  return Object.fromEntries(names.map((name) => [name, sample(name)]));
}
