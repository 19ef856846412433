/*
 * Lays out a preview above a footer with title, subtitle and actions. The outer div stands outside
 * the error boundary, so if one of these parts throws while rendering, the card keeps its frame
 * and its attributes and shows the error text inside.
 */
import { t } from "app/services/l10n";
import { ErrorCard } from "components/kit/display/error-card/views";
import { attributes } from "headless/attributes";
import { ErrorBoundary } from "headless/views";
import type { Attributes, Children, View } from "views";
import "./styles.css";

/**
 * The native title is left out because it takes only a string, while this one takes any content.
 */
interface CardProps extends Omit<Attributes<HTMLDivElement>, "title" | "children"> {
  readonly preview: Children;
  readonly title: Children;
  readonly subtitle?: Children;
  readonly actions?: Children;
  /** Takes the place of className. */
  readonly withoutHover?: boolean;
}

export const Card: View<CardProps> = ({ preview, title, subtitle, actions, withoutHover, className, ...rest }) => (
  <div {...attributes(rest, "card", withoutHover ? "without-hover" : className)}>
    <ErrorBoundary fallback={() => <ErrorCard bordered>{t("kit/card-failed")}</ErrorCard>}>
      <div className="card-preview-wrapper">{preview}</div>
      <div className="card-footer-wrapper">
        <div className="card-footer">
          <div className="card-title">{title}</div>
          <div className="card-subtitle">{subtitle}</div>
        </div>
        <div className="card-actions">{actions}</div>
      </div>
    </ErrorBoundary>
  </div>
);
