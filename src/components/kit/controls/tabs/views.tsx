/*
 * Shows a row of tabs and the content of the open one, with the choice kept either here or by the
 * caller. Clicks and keys end in the same select function, since a key press focuses the target
 * tab and clicks it.
 */
import { classes } from "headless/attributes";
import { type KeyboardEvent, useId, useState } from "react";
import type { Children, ClassName, View } from "views";
import "./styles.css";

interface TabsProps {
  /** The first one is open at first. */
  readonly tabs: readonly { readonly id: string; readonly label: Children; readonly content?: Children }[];
  /** With it the caller keeps which one is open. */
  readonly selectedTab?: string;
  readonly onTabChange?: (id: string) => void;
  readonly className?: ClassName;
}

export const Tabs: View<TabsProps> = ({ tabs, selectedTab, onTabChange, className }) => {
  const prefix = useId();
  const [own, setOwn] = useState<string>();
  // If the tab chosen here disappears, the first one opens. A selectedTab that matches no tab
  // opens none, and no panel is drawn.
  const open =
    selectedTab === undefined
      ? (tabs.find(({ id }) => id === own) ?? tabs[0])
      : tabs.find(({ id }) => id === selectedTab);

  function select(id: string): void {
    setOwn(id);
    onTabChange?.(id);
  }

  function keyDown(event: KeyboardEvent<HTMLElement>, index: number): void {
    const targets: Readonly<Record<string, number>> = { ArrowLeft: index - 1, ArrowRight: index + 1, Home: 0, End: -1 };
    const target = targets[event.key];
    if (target === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    // The remainder makes the arrows wrap: with three tabs, right from index 2 gives 3 % 3 = 0,
    // and left from 0 gives -1, which at() reads as the last. This needs the tablist to hold
    // nothing but the tabs, in order.
    const next = [...(event.currentTarget.parentElement?.children ?? [])].at(target % tabs.length) as HTMLElement;
    next.focus();
    next.click();
  }

  // The panel is keyed by tab id, so switching tabs drops the state of the old content. With no
  // tab open, the first still takes the tab stop, so the keyboard can get in.
  return (
    <div className={classes("vrel--tabs", className)}>
      <div role="tablist" className="vrel--tabs--items-wrappper">
        {tabs.map((tab, index) => (
          <button
            key={tab.id}
            id={`${prefix}-${index}`}
            type="button"
            role="tab"
            aria-selected={tab === open}
            aria-controls={tab === open && tab.content ? `${prefix}-panel` : undefined}
            tabIndex={tab === (open ?? tabs[0]) ? 0 : -1}
            className={classes("vrel--tabs--tab", tab === open && "vrel--tabs--tab__active")}
            onClick={() => select(tab.id)}
            onKeyDown={(event) => keyDown(event, index)}
          >
            {tab.label}
          </button>
        ))}
      </div>
      {open?.content && (
        <div
          key={open.id}
          id={`${prefix}-panel`}
          role="tabpanel"
          aria-labelledby={`${prefix}-${tabs.indexOf(open)}`}
          className="vrel--tabs--content"
        >
          {open.content}
        </div>
      )}
    </div>
  );
};
