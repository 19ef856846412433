/*
 * Announces a failed load as an alert and leaves the new attempt wholly to the caller's `onRetry`.
 */
import { t } from "app/services/l10n";
import { Hero } from "components/kit/display/hero/views";
import type { View } from "views";

export const LoadFailure: View<{ text: string; onRetry: () => void }> = ({ text, onRetry }) => (
  <Hero
    role="alert"
    description={text}
    action={{ label: t("common/try-again"), className: "medium", onClick: onRetry }}
  />
);
