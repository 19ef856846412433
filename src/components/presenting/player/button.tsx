/*
 * Draws a button with an icon, children or both, wrapped in a tooltip. The tooltip is held back on
 * phones, and while the button is disabled or active.
 */
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { attributes } from "headless/attributes";
import { useSub } from "store/views";
import type { Attributes, Children, View } from "views";

export interface PlayerButtonProps extends Attributes<HTMLButtonElement> {
  /** For screen readers. */
  readonly label: string;
  readonly icon?: IconName;
  readonly iconClassName?: string;
  readonly tooltip?: Children;
  /**
   * Only handed to the tooltip, so it goes unseen where `tooltip` is missing. It binds no key
   * here.
   */
  readonly shortcut?: string;
  readonly active?: boolean;
  readonly variant?: "inverted";
  readonly size?: "large";
}

export const PlayerButton: View<PlayerButtonProps> = (props) => {
  // What is named here is kept off the DOM element. `rest` goes on to the button, and its
  // `disabled` also turns the tooltip off.
  const { label, icon, iconClassName, tooltip, shortcut, active, variant, size, children, ...rest } = props;
  const phone = useSub("window/size-class") === "phone";
  const words = [variant && "variant-inverted", size && "player-v2--button-large", active && "player-v2-button-active"];
  return (
    <Tooltip
      label={tooltip}
      shortcut={shortcut}
      placement="top"
      delay={0}
      // The body lies outside an element that is in full screen.
      appendTo="parent"
      disabled={!tooltip || phone || rest.disabled || active}
    >
      <button type="button" aria-label={label} {...attributes(rest, "player-v2--button", ...words)}>
        {icon && <SvgIcon name={icon} className={iconClassName} />}
        {children}
      </button>
    </Tooltip>
  );
};
