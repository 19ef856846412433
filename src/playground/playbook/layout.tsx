/*
 * Holds the building blocks that stories are laid out with: a page contains sections, and sections
 * stack their content or arrange it in rows, cards and named samples. The pieces keep no state and
 * leave the looks to the style sheet. Navigation links and the panel frame get their behaviour
 * from callbacks passed in by the caller.
 */
import { t } from "app/services/l10n";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { entryLabel } from "playground/playbook/navigation";
import type { Children, View } from "views";
import "./layout.css";

/**
 * The description is placed inside a paragraph, so it should be text or inline elements; a block
 * such as a `div` would be invalid there. Without one, the header holds the title alone.
 */
export const StoryPage: View<{ title: string; description?: Children; children: Children }> = ({
  title,
  description,
  children,
}) => (
  <article className="story-page">
    <header>
      <h1>{title}</h1>
      {description && <p>{description}</p>}
    </header>
    {children}
  </article>
);

/**
 * An `id` makes the section a target for fragment links. Leaving out the title drops the heading
 * and keeps the stack, which suits content that brings its own.
 */
export const StorySection: View<{ title?: Children; id?: string; children: Children }> = ({ title, id, children }) => (
  <section id={id} className="story-section">
    {title && <h2>{title}</h2>}
    <div className="story-stack">{children}</div>
  </section>
);

export const CardGrid: View<{ children: Children }> = ({ children }) => <div className="story-cards">{children}</div>;

export const Centered: View<{ children: Children }> = ({ children }) => (
  <div className="story-centered">{children}</div>
);

/** Side by side, in as many lines as it takes. */
export const Row: View<{ children: Children }> = ({ children }) => <div className="story-row">{children}</div>;

/** Samples side by side, each under its name; `width` in px for those that take what they are given. */
export const States: View<{ of: Readonly<Record<string, Children>>; width?: number }> = ({ of, width }) => (
  <div className="story-states">
    {Object.entries(of).map(([name, sample]) => (
      <figure key={name} style={{ width }}>
        <figcaption>{name}</figcaption>
        <div className={width ? undefined : "story-row"}>{sample}</div>
      </figure>
    ))}
  </div>
);

/**
 * Has the `id` and optional `label` of a navigation entry, so `entryLabel` can name the link when
 * no label is given.
 */
interface NavLink {
  /**
   * Serves as the React key, so it must be unique within one list.
   */
  readonly id: string;
  readonly label?: string;
  /**
   * Falls back to "#", which keeps the anchor focusable by keyboard.
   */
  readonly href?: string;
  /**
   * Adds the marker and `aria-current`. A false value is turned into undefined there, so the
   * attribute is left out instead of being written as "false".
   */
  readonly active?: boolean;
  /**
   * Called without the event, so it can't prevent the default, and the browser still follows
   * `href` afterwards.
   */
  readonly onClick?: () => void;
}

/** Links within a page. */
export const NavSection: View<{ title: Children; links: readonly NavLink[] }> = ({ title, links }) => (
  <div className="nav-section">
    <h3>{title}</h3>
    <ul>
      {links.map((link) => (
        <li key={link.id} className={classes(link.active && "active")}>
          {link.active && <span className="nav-section-marker" />}
          <a href={link.href ?? "#"} aria-current={link.active || undefined} onClick={() => link.onClick?.()}>
            {entryLabel(link)}
          </a>
        </li>
      ))}
    </ul>
  </div>
);

/** Shows sections of the design panel as they stand in the editor. */
export const DesignPanelFrame: View<{ title: string; onClose?: () => void; children: Children }> = ({
  title,
  onClose,
  children,
}) => (
  <div className="design-panel-frame">
    <div className="panel-title header">
      <span>{title}</span>
      {onClose && (
        <Tooltip label={t("common/close")}>
          <IconButton name="revoke" className="small" aria-label={t("common/close")} onClick={() => onClose()} />
        </Tooltip>
      )}
    </div>
    <div>{children}</div>
  </div>
);
