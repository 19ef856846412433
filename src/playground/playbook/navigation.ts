/*
 * Holds the catalogue's side bar as a constant table and translates between stories and routes.
 * The types of section titles and story ids are derived from the table, so adding an entry there
 * extends them without further edits. Entries from elsewhere join at run time through
 * `navigation`. `storyRoute` and `storyIdOf` lead in opposite directions: the route made for
 * "button" is read back as "button".
 */
import type { Route, RouteState } from "lib/router";

/**
 * The least that an entry needs to be listed, and what `entryLabel` takes.
 */
export interface NavigationEntry {
  /**
   * May contain a slash, as "playground/object-explorer" does. The name made from it starts after
   * the last one.
   */
  readonly id: string;
  /**
   * Needed where the name derived from the id wouldn't read well, for example with several words
   * or capitals.
   */
  readonly label?: string;
}

/** The side bar: sections and their entries, in order. */
const table = {
  Welcome: [
    { id: "introduction", label: "Introduction" },
    { id: "getting-started", label: "Getting started" },
    { id: "component-previews", label: "Component previews" },
  ],
  "Design tokens": [
    { id: "colors", label: "Colors" },
    { id: "icons", label: "Icons" },
  ],
  "Component | Primitives": [
    { id: "button" },
    { id: "accordion" },
    { id: "grid", label: "Grid" },
    { id: "one-column-popover", label: "One Column Popover" },
    { id: "hero", label: "Hero" },
    { id: "drop-zone", label: "Drop Zone" },
    { id: "non-ideal-state", label: "Non ideal state" },
    { id: "callout", label: "Callout" },
    { id: "tabs", label: "Tabs" },
    { id: "loading-spinner", label: "Loading spinner" },
    { id: "circular-progress", label: "Circular progress" },
  ],
  "Component | Recipes": [
    { id: "live-collab", label: "Live Collab" },
    { id: "import-ppt-modal", label: "Import PPT Modal" },
    { id: "animations", label: "Animations" },
    { id: "player", label: "Player" },
    { id: "presentation-analytics", label: "Presentation Analytics V2" },
    { id: "error-catalog", label: "Error Catalog" },
    { id: "pdf-export-link-incentive", label: "PDF export: link incentive" },
    { id: "ppt-export-toasts", label: "PPT export: Toasts" },
    { id: "export-link-incentive-modal", label: "Export: link incentive modal" },
    { id: "dialogs" },
    { id: "template-search-bar" },
  ],
  Headless: [
    { id: "option-button-group", label: "Option Button Group" },
    { id: "color-dropper", label: "Color Dropper" },
    { id: "progress-indicator" },
    { id: "file-upload", label: "File Upload" },
    { id: "positioning" },
    { id: "dialog-transitions" },
    { id: "slider" },
    { id: "toggle" },
    { id: "media-controls" },
    { id: "subscriptions" },
  ],
  Reference: [
    { id: "keyspaces-and-objects", label: "Keyspaces & Objects" },
    { id: "entities-and-blocks", label: "Entities & Blocks" },
    { id: "app-db", label: "App DB" },
  ],
  Playground: [
    { id: "design-panel", label: "👩🎨 Design panel" },
    { id: "popover", label: "Hooks Popover" },
    { id: "build-report", label: "📊 Build Report" },
    { id: "auth", label: "🔐 Auth 2.0" },
    { id: "device-screenshots", label: "☎️  AI: Vurna" },
    { id: "smart-crop", label: "🧞 Smart Cropping" },
    { id: "rpc", label: "📞 BroadcastChannel RPC" },
    { id: "remote-data", label: "🛰 Remote Data Manager" },
    { id: "playground/object-explorer", label: "🎡 Object Explorer" },
    { id: "precise-canvas", label: "🎡 Precise Canvas" },
    { id: "layouts", label: "🖼 Layouts" },
    { id: "mim-qa", label: "🪅 Mim QA Tool" },
    { id: "template-diagnostics", label: "🪅 Template Diagnostics" },
    { id: "classification", label: "🌭 Classification" },
    { id: "key-slides", label: "🌭 Key Slides" },
    { id: "crate", label: "📦 Crate" },
    { id: "render-entities", label: "EDN to entities renderer" },
    { id: "chart-value-labels", label: "Chart value labels" },
    { id: "chart" },
    { id: "player-resize", label: "Player (resize)" },
    { id: "player-controlled", label: "Player (controlled)" },
    { id: "player-uncontrolled", label: "Player (uncontrolled)" },
    { id: "player-controlled-clips", label: "Player (controlled clips)" },
    { id: "mobile-layout", label: "Mobile Layout" },
    { id: "slide", label: "Slide" },
    { id: "font-size-estimations", label: "🎢 Font-Size estimations" },
    { id: "mobile-crash", label: "Team Tarn — Mobile Safari crash" },
  ],
} as const satisfies Record<string, readonly NavigationEntry[]>;

/**
 * The table is declared `as const`, which keeps titles and ids as literal types. Without it,
 * `StoryId` would widen to string.
 */
export type SectionTitle = keyof typeof table;
/** Also the last part of the story's path. */
export type StoryId = (typeof table)[SectionTitle][number]["id"];
/**
 * `section` has to be a title from the table, so an added entry can't open a section of its own.
 */
export type AddedEntry = NavigationEntry & { readonly section: SectionTitle };

/** The table, with further entries at the ends of their sections. */
export function navigation(
  added: readonly AddedEntry[],
): readonly { title: string; items: readonly NavigationEntry[] }[] {
  // Sections keep the order of the table, and added entries keep the order they were given in. New
  // arrays are made, so the table isn't changed. Ids are not compared, so an entry added under an
  // existing id would be listed twice.
  return Object.entries(table).map(([title, items]) => ({
    title,
    items: [...items, ...added.filter(({ section }) => section === title)],
  }));
}

/**
 * A given label wins as it stands. Otherwise "button" gives "Button" and "template-search-bar"
 * gives "Template-search-bar": the first letter is raised, the rest lowered, and hyphens stay.
 */
export function entryLabel({ id, label }: NavigationEntry): string {
  // Without a slash `lastIndexOf` gives -1, so the slice starts at 0 and takes the whole id.
  const name = id.slice(id.lastIndexOf("/") + 1);
  return label ?? name.charAt(0).toUpperCase() + name.slice(1).toLowerCase();
}

/**
 * Takes a plain string and not a `StoryId`, since added entries have ids that the table's type
 * doesn't know.
 */
export function storyRoute(storyId: string): Route {
  return { name: "playbook-story", params: { storyId } };
}

export function storyIdOf(route: RouteState): string {
  // The object explorer has a route of its own without a story id, so its entry in the table is
  // named here by hand.
  if (route.name === "object-explorer") return "playground/object-explorer";
  // A missing or empty story id, like a route that is no story, leads to "getting-started", so the
  // caller gets an id to show in each case.
  return (route.name === "playbook-story" && route.params.storyId) || "getting-started";
}
