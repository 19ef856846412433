/*
 * Two containers that fold, one as a titled section and one as a single labelled row. Neither
 * keeps state: the caller holds `open`, and a click on the header asks for the opposite through
 * `onToggle`. The arrow has no handler of its own and relies on its click bubbling to that header.
 */
import { t } from "app/editor/design-panel/texts";
import { LabelledRow, type RowProps, Section, SectionTitle } from "components/editor/inspector/rows";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { Children, View } from "views";

interface Collapsible extends Omit<RowProps, "onToggle"> {
  readonly title: string;
  readonly open: boolean;
  /**
   * Gets the state that is wanted, not the present one. It replaces the DOM handler of the same
   * name, which `Omit` takes out.
   */
  readonly onToggle: (open: boolean) => void;
}

/** Its click reaches the line that it stands in, and gives that to the keyboard. */
const AccordionArrow: View<Pick<Collapsible, "title" | "open">> = ({ title, open }) => (
  <Tooltip label={t(open ? "panel/collapse" : "panel/expand")}>
    <IconButton
      name="arrow-down-small"
      className={["small accordion-item", open && "active"]}
      aria-label={title}
      aria-expanded={open}
    />
  </Tooltip>
);

/** The body is mounted only while it is open. */
export const CollapsibleSection: View<Collapsible & { afterTitle?: Children }> = (props) => {
  const { title, afterTitle, open, onToggle, children, className, ...rest } = props;
  // `className` may itself be a list, so the two are flattened into one.
  return (
    <Section {...rest} className={[className, open && "collapsible-section-expanded"].flat()}>
      <SectionTitle title={title} className="toggle-row-header" onClick={() => onToggle(!open)}>
        {afterTitle}
        <AccordionArrow title={title} open={open} />
      </SectionTitle>
      {open && children}
    </Section>
  );
};

/**
 * Uses a fragment, so the open children follow the row as its siblings and not inside it, where
 * their clicks would toggle it.
 */
export const CollapsibleRow: View<Collapsible> = ({ title, open, onToggle, children, ...rest }) => (
  <>
    <LabelledRow {...rest} label={title} alignRight onClick={() => onToggle(!open)}>
      <AccordionArrow title={title} open={open} />
    </LabelledRow>
    {open && children}
  </>
);
