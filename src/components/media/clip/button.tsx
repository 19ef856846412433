import { Button } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { MouseEvent } from "react";
import type { View } from "views";

interface Props {
  readonly label: string;
  /** The key that does the same. */
  readonly shortcut: string;
  readonly icon?: IconName;
  readonly iconOnly?: boolean;
  readonly className?: string;
  readonly disabled?: boolean;
  readonly onClick: (event: MouseEvent) => void;
}

export const StudioButton: View<Props> = ({
  label,
  shortcut,
  icon,
  iconOnly,
  className = "dark",
  disabled,
  onClick,
}) => (
  <Tooltip label={label} shortcut={shortcut} theme="studio" placement="top" disabled={disabled}>
    <Button
      disabled={disabled}
      // The next step's button takes this one's place, and would get the second half of a double click.
      onClick={(event) => (iconOnly || event.detail < 2) && onClick(event)}
      className={["medium", iconOnly ? "icon-only" : icon && "has-icon", className]}
      aria-label={iconOnly ? label : undefined}
    >
      {icon && <SvgIcon name={icon} />}
      {!iconOnly && label}
    </Button>
  </Tooltip>
);
