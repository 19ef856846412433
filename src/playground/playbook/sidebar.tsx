/*
 * Draws the collapsible side bar with its sections of links to stories. Sidebar gets the active id
 * from its parent, asks listedSections what to show and hands each section to Section. Whether the
 * bar is open and whether a section is open are separate local states. What the registry holds is
 * read anew at each render of an open bar, without a subscription.
 */
import { IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { entryLabel, type NavigationEntry, navigation, storyRoute } from "playground/playbook/navigation";
import { addedEntries, hasStory } from "playground/playbook/registry";
import { useEffect, useRef, useState } from "react";
import type { Children, View } from "views";

/**
 * The arrow button is given no handler here; the title row around it takes the click.
 */
const Section: View<{ title: string; items: readonly NavigationEntry[]; active: string }> = ({
  title,
  items,
  active,
}) => {
  // Collapsing the whole bar unmounts the sections, so each one is open again when the bar comes
  // back.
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
                className="playbook-entry"
                aria-current={entry.id === active ? "page" : undefined}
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

/** An entry is listed once its story is registered, and while it is the one shown. */
function listedSections(active: string) {
  // Filtering the items comes first, so that a section left with none drops out together with its
  // heading.
  return navigation(addedEntries())
    .map(({ title, items }) => ({ title, items: items.filter(({ id }) => hasStory(id) || id === active) }))
    .filter(({ items }) => items.length > 0);
}

/** In a narrower window the side bar lies over the story. */
const hasRoomBeside = () => innerWidth >= 720;

/** `children` stand under the title. */
export const Sidebar: View<{ active: string; children: Children }> = ({ active, children }) => {
  // The function itself is passed, so the window is measured once, on mounting; a later resize
  // doesn't open or close the bar.
  const [open, setOpen] = useState(hasRoomBeside);
  const [shown, setShown] = useState(active);
  // State is set during rendering, and React renders again at once. Storing the new id makes the
  // condition false the second time, which prevents a loop. In a narrow window the bar closes
  // here, so that a chosen story isn't left covered.
  if (shown !== active) {
    setShown(active);
    if (!hasRoomBeside()) setOpen(false);
  }
  const nav = useRef<HTMLElement>(null);
  useEffect(() => {
    // Runs on reopening as well, since the list is built anew then. In a folded section the active
    // link doesn't exist, and nothing scrolls.
    if (open && shown) nav.current?.querySelector("[aria-current]")?.scrollIntoView({ block: "nearest" });
  }, [open, shown]);
  return (
    <nav ref={nav} className={open ? "playbook-sidebar" : "playbook-sidebar collapsed"} aria-label="Stories">
      <div className="playbook-header">
        {open && (
          <span className="playbook-title">
            <strong>Play</strong>book <span className="playbook-sign">📖</span>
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
          {listedSections(active).map((section) => (
            <Section key={section.title} {...section} active={active} />
          ))}
        </ul>
      )}
    </nav>
  );
};
