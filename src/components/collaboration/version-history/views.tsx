export type VersionHistoryTab = "slide-history" | "presentation-history" | "deleted-slides";
