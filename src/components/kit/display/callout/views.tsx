/*
 * Draws a note with an optional icon; the variant sets both the modifier class of the box and the
 * class of the icon, and without it the note stays neutral.
 */
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import type { Children, View } from "views";
import "./styles.css";

export const Callout: View<{
  variant?: "action" | "success" | "warning" | "error";
  icon?: IconName;
  children: Children;
}> = ({ variant, icon, children }) => (
  <aside role="note" className={classes("callout", variant && `callout__${variant}`)}>
    {icon && (
      <div className="callout--icon">
        <SvgIcon name={icon} className={variant} />
      </div>
    )}
    <div className="callout--content">{children}</div>
  </aside>
);
