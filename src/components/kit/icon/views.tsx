import { drawingOf } from "components/kit/icon/drawings";
import type { IconName } from "components/kit/icon/types";
import { attributes } from "headless/attributes";
import { memo, useEffect } from "react";
import { loadAreas } from "store/areas";
import { useAreas } from "store/views";
import type { Attributes, Children, View } from "views";
import "./styles.css";

export type IconSize = "tiny" | "extra-small" | "small" | "medium" | "medium-large" | "large" | "big";

// Each icon holds its shapes itself: a reference into a sprite would find nothing in a second window.
const Drawing: View<{ shapes?: string }> = ({ shapes = "" }) => (
  <svg viewBox="0 0 24 24" aria-hidden="true" dangerouslySetInnerHTML={{ __html: shapes }} />
);

/** Keeps its place until the further drawings are there. */
const FurtherIcon: View<{ name: IconName }> = ({ name }) => {
  useAreas();
  useEffect(() => {
    // A failure leaves it blank, and its button named.
    loadAreas(["icons"]).catch(() => {});
  }, []);
  return <Drawing shapes={drawingOf(name)} />;
};

const Icon = memo(({ name }: { name: IconName }) => {
  const shapes = drawingOf(name);
  return shapes === undefined ? <FurtherIcon name={name} /> : <Drawing shapes={shapes} />;
});

/** Colour words of className: white, action, error, warning, grey, grey3, grey4, current-color, transparent-fill. */
export const SvgIcon: View<Attributes<HTMLDivElement> & { name: IconName; size?: IconSize }> = ({
  name,
  size,
  disabled,
  ...rest
}) => (
  <div role={rest["aria-label"] && "img"} {...attributes(rest, "svg-icon", name, size, disabled && "faded")}>
    <Icon name={name} />
  </div>
);

export const LabelledIcon: View<Attributes & { name: IconName; label: Children }> = ({
  name,
  label,
  disabled,
  ...rest
}) => (
  <span {...attributes(rest, "labelled-icon")}>
    <SvgIcon name={name} disabled={disabled} />
    {label}
  </span>
);
