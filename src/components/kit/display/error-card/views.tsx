import { classes } from "headless/attributes";
import type { Children, View } from "views";
import "./styles.css";

/** In place of a picture that failed. */
export const ErrorCard: View<{ width?: number; bordered?: boolean; children?: Children }> = ({
  width,
  bordered,
  children,
}) => (
  <div className={classes("error-card", bordered && "with-border")} style={{ width }}>
    <div className="error-card-inner">{children}</div>
  </div>
);
