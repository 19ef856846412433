/*
 * Types the props the modal hands to whichever page it has chosen, so pages are interchangeable.
 */
import type { AnalyticsSelection } from "app/sharing/presentation-analytics/core";
import type { AnalyticsLoaders } from "app/sharing/presentation-analytics/loaders";

export interface PageProps {
  readonly selection: AnalyticsSelection;
  readonly onSelect: (selection: AnalyticsSelection) => void;
  readonly loaders: AnalyticsLoaders;
}
