import { IconButton } from "components/button/views";
import { Link } from "components/link/views";
import { entryLabel, type NavigationEntry, navigation, storyRoute } from "playground/playbook/navigation";
import { addedEntries, hasStory } from "playground/playbook/registry";
import { useEffect, useRef, useState } from "react";
import type { Children, View } from "views";

const Section: View<{ title: string; items: readonly NavigationEntry[]; active: string }> = ({
  title,
  items,
  active,
}) => {
  const [open, setOpen] = useState(true);
  return (
    <li className="playbook-section">
      <div role="none" className="playbook-section-title" onClick={() => setOpen(!open)}>
        <h2>{title}</h2>
        <IconButton name="arrow-down-small" className="small" aria-label={title} aria-expanded={open} />
      </div>
      {open && (
        <ul>
          {items.map((entry) => (
            <li key={entry.id}>
              <Link
                route={storyRoute(entry.id)}
                className={["playbook-entry", !hasStory(entry.id) && "unwritten"]}
                aria-current={entry.id === active ? "page" : undefined}
                title={hasStory(entry.id) ? undefined : "Not written yet"}
              >
                {entryLabel(entry)}
              </Link>
            </li>
          ))}
        </ul>
      )}
    </li>
  );
};

const ROOM_FOR_SIDEBAR = 720;

/** `children` stand under the title. */
export const Sidebar: View<{ active: string; children: Children }> = ({ active, children }) => {
  const [open, setOpen] = useState(() => innerWidth >= ROOM_FOR_SIDEBAR);
  const nav = useRef<HTMLElement>(null);
  useEffect(() => {
    if (open) nav.current?.querySelector("[aria-current]")?.scrollIntoView({ block: "center" });
  }, [open]);
  return (
    <nav ref={nav} className={open ? "playbook-sidebar" : "playbook-sidebar collapsed"} aria-label="Stories">
      <div className="playbook-header">
        {open && (
          <span className="playbook-title">
            <strong>Play</strong>book 📖
          </span>
        )}
        <button
          type="button"
          className="icon-button"
          aria-label="Side bar"
          aria-expanded={open}
          onClick={() => setOpen(!open)}
        >
          {open ? "<<" : ">>"}
        </button>
      </div>
      {open && children}
      {open && (
        <ul className="playbook-sections">
          {navigation(addedEntries()).map((section) => (
            <Section key={section.title} {...section} active={active} />
          ))}
        </ul>
      )}
    </nav>
  );
};
