/*
 * Draws a centrepiece message from optional parts, and a ready-made variant for failed loading.
 * LoadFailure only fills in the alert role and a retry button, so changes to Hero's layout or
 * button reach it too.
 */
import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { attributes } from "headless/attributes";
import type { Attributes, Children, View } from "views";
import "./styles.css";

interface HeroProps extends Omit<Attributes<HTMLDivElement>, "title"> {
  readonly title?: Children;
  readonly description?: Children;
  readonly illustration?: Children;
  /**
   * A className here replaces the default "action" and isn't added to it: LoadFailure passes
   * "medium" and so loses "action". The has-icon class is added in both cases.
   */
  readonly action?: {
    readonly label: string;
    readonly icon?: IconName;
    /** action */
    readonly className?: string;
    readonly disabled?: boolean;
    /**
     * Gets no click event, so a function whose optional first parameter means something else can
     * be passed directly.
     */
    readonly onClick: () => void;
  };
}

/** Illustration, headline, text and at most one button, for empty states, errors and whole pages. */
export const Hero: View<HeroProps> = ({ title, description, illustration, action, children, ...rest }) => (
  <div {...attributes(rest, "hero")}>
    {illustration}
    {title && <div className="hero-headline">{title}</div>}
    {description && <div className="hero-description">{description}</div>}
    {children}
    {action && (
      <Button
        className={[action.className ?? "action", action.icon && "has-icon"]}
        testId="hero-message-button"
        disabled={action.disabled}
        onClick={() => action.onClick()}
      >
        {action.icon && <SvgIcon name={action.icon} />}
        {action.label}
      </Button>
    )}
  </div>
);

/** In the place of what didn't load. */
export const LoadFailure: View<Pick<HeroProps, "title" | "description"> & { onRetry: () => void }> = ({
  onRetry,
  ...texts
}) => <Hero {...texts} role="alert" action={{ label: t("common/try-again"), className: "medium", onClick: onRetry }} />;
