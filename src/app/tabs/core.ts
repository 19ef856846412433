import type { DocumentTab } from "app/page/core";

/** As the tab bar draws it. playMark: it is being presented. */
export type Tab =
  | { readonly type: "dashboard" }
  | (DocumentTab & { readonly type: "document"; readonly title: string; readonly playMark: boolean });
