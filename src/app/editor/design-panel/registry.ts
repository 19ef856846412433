export {};

declare module "store/registry" {
  interface Popovers {
    reactions: {};
    "slide-status": {};
    assignee: {};
    /** What to do with the slide's background image. */
    "background-image": {};
    /** Menus and selects, by the control that opens them. */
    [control: `inline-editor/${string}`]: {};
    [control: `design-panel/${string}`]: {};
  }
}
