/*
 * Draws a small count or dot, wrapped in a popover when one is given, and a fixed label for beta
 * features.
 */
import { t } from "app/services/l10n";
import { type HintProps, Popover } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { Children, ClassName, View } from "views";
import "./styles.css";

export interface CountBadgeProps {
  /** Nothing shows for 0. */
  readonly count?: number;
  /** 999; above it the badge says "999+" */
  readonly max?: number;
  /** true */
  readonly cap?: boolean;
  /** A dot in place of the number, for 0 too. */
  readonly dot?: boolean;
  readonly danger?: boolean;
  readonly grey?: boolean;
  readonly popover?: Omit<HintProps, "children"> & { readonly content: Children };
  readonly className?: ClassName;
  readonly testId?: string;
}

export const CountBadge: View<CountBadgeProps> = ({
  count = 0,
  max = 999,
  cap = true,
  dot,
  danger,
  grey,
  popover,
  className,
  testId,
}) => {
  // Negative counts and NaN fail this test as well, so they show nothing unless dot is set.
  if (!(count > 0 || dot)) return null;
  // With max 99, a count of 99 shows as it is and 100 as "99+"; with cap false, 100 shows in full.
  // A dot stays empty whatever the count.
  const badge = (
    <span
      className={classes("badge", className, danger && "danger", dot && "dot", grey && "grey")}
      data-test-id={testId}
    >
      {!dot && (cap && count > max ? `${max}+` : count)}
    </span>
  );
  return popover ? <Popover {...popover}>{badge}</Popover> : badge;
};

/** Says "Beta" beside a title. */
export const LabelBadge: View = () => <span className="label-badge">{t("kit/beta")}</span>;
