/**
 * Shapes an analytics event as a name with optional, read-only properties.
 */
export type Properties = Readonly<Record<string, unknown>>;

/** "workspace/joined" */
export type AnalyticsEvent = readonly [name: string, properties?: Properties];
