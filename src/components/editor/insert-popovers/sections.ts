import { type UIEvent, useEffect, useRef } from "react";

/** px of a section that may have left at the top while the next one counts already. */
const SLACK = 48;

/** Keeps a list of groups and their sections, marked by `data-group`, in step: each follows the other. */
export function useSections<Group extends string>(selected: Group, select: (group: Group) => void) {
  const ref = useRef<HTMLDivElement>(null);
  /** Where a click has put it: the last groups can't come to the top, and stay chosen all the same. */
  const placedAt = useRef<number>(undefined);
  const sections = () => [...(ref.current?.querySelectorAll<HTMLElement>("[data-group]") ?? [])];

  function reveal(group: Group): void {
    const list = ref.current;
    const section = sections().find(({ dataset }) => dataset.group === group);
    if (!list || !section) return;
    const top = section.offsetTop - list.scrollTop;
    if (top < 0 || top + section.offsetHeight > list.clientHeight) list.scrollTop = section.offsetTop - 8;
    placedAt.current = list.scrollTop;
  }

  function onScroll({ currentTarget: { scrollTop } }: UIEvent): void {
    if (scrollTop === placedAt.current) return;
    placedAt.current = undefined;
    const visible = sections().find((section) => section.offsetTop + section.offsetHeight > scrollTop + SLACK);
    if (visible && visible.dataset.group !== selected) select(visible.dataset.group as Group);
  }

  function choose(group: Group): void {
    select(group);
    reveal(group);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: when it opens
  useEffect(() => reveal(selected), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the entry that is marked by now
  useEffect(() => {
    const entry = ref.current?.closest(".picker-columns")?.querySelector(".popover-category.selected");
    entry?.scrollIntoView({ block: "nearest" });
  }, [selected]);
  return { choose, content: { ref, onScroll } };
}
