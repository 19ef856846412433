import type { PageContext } from "app/page/core";

declare module "store/registry" {
  interface Events {
    /** A page begins to open: what belongs to the old one closes. */
    "page/activating": [];
  }

  interface Subs {
    "page/context": [[], PageContext];
  }
}
