import { attributes } from "headless/attributes";
import type { Attributes, Children, View } from "views";
import "./styles.css";

export type RowProps = Omit<Attributes<HTMLDivElement>, "title">;

export const SectionTitle: View<RowProps & { title: Children }> = ({ title, children, ...rest }) => (
  <div {...attributes(rest, "panel-title")}>
    {title}
    {children}
  </div>
);

/** A block of rows. Neighbours of one `subject` read as one section: no line between them. */
export const Section: View<RowProps & { title?: Children; subject?: "fill" | "text" | "picture" | "arrange" }> = ({
  title,
  subject,
  children,
  ...rest
}) => (
  <div
    {...(typeof title === "string" && { role: "group", "aria-label": title })}
    {...attributes(rest, "panel-section", subject && `of-${subject}`)}
  >
    {title && <SectionTitle title={title} />}
    {children}
  </div>
);

/** One full-width line. Class word split: the first child takes the free width. */
export const Row: View<RowProps> = (props) => <div {...attributes(props, "panel-row")} />;

/** Children share the width. */
export const FlexRow: View<RowProps> = (props) => <div {...attributes(props, "panel-row flex")} />;

export const GapRow: View<RowProps & { gap?: "small" | "large" }> = ({ gap = "small", ...rest }) => (
  <div {...attributes(rest, "panel-row", gap === "small" ? "panel-gap-05" : "panel-gap-1")} />
);

/** Label and control, half and half; `alignRight`: the control at its own width. */
export const LabelledRow: View<RowProps & { label: Children; alignRight?: boolean }> = ({
  label,
  alignRight,
  children,
  ...rest
}) => (
  <div {...attributes(rest, "panel-row labelled", !alignRight && "halves")}>
    <span>{label}</span>
    {children}
  </div>
);
