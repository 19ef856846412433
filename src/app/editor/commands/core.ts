/*
 * Turns command ids into entries for the palette and, once one is chosen, into the events to
 * dispatch. Both paths build a fresh scene from the store, so what a command does is worked out
 * again when it runs and may differ from when it was listed.
 */
import { commands, type Scene } from "app/editor/commands/catalogue";
import { isAvailable } from "app/frame/available";
import type { CommandId, QuickMenuEntry } from "app/frame/quick-menu/core";
import { workspaceRoute } from "app/frame/tabs/core";
import { logger } from "lib/logging";
import type { AppEvent } from "store/registry";
import type { Read } from "store/subs";

const log = logger("app/editor/commands/core");
const tracking = { via: "quick-menu", source: "quick-menu" } as const;

function sceneOf(read: Read): Scene {
  return { read, tracking, documentId: read("document/current-id") ?? "", slideIds: read("quick-menu/slide-ids") };
}

const switching = (workspaceId: string, guest: boolean): readonly AppEvent[] => [
  ["router/navigate", workspaceRoute({ workspaceId, guest })],
  ["analytics/track-event", "workspace/switched", { ...tracking, workspaceId }],
];

/** The kinds of command that come with an id. */
const kinds: Readonly<Record<string, (id: string) => readonly AppEvent[]>> = {
  "switch-workspace": (id) => switching(id, false),
  "switch-guest-workspace": (id) => switching(id, true),
  "open-folder": (id) => [["dashboard/open-folder", id, tracking]],
  "open-document": (documentId) => [["documents/open", { ...tracking, documentId }]],
  // The id comes from the command itself, so ["slide", "a"] gives [["editor/go-to-slide", "a"]].
  slide: (id) => [["editor/go-to-slide", id]],
};

/** What a command does; the palette closes first, unless the command opens a list in it. */
export function commandToEvents(read: Read, command: CommandId): readonly AppEvent[] {
  const events =
    typeof command === "string" ? commands.get(command)?.events(sceneOf(read)) : kinds[command[0]]?.(command[1]);
  // Only an unknown command gets here with undefined. One that can't run now gives an empty list,
  // which isn't logged.
  if (!events) log.warn(`Couldn't produce events for ${command} command: check command->events fn`);
  // An empty list leaves the palette open as well. Only the first event is looked at, so a push
  // has to come first.
  if (!events?.[0] || events[0][0] === "quick-menu/push") return events ?? [];
  const closing: readonly AppEvent[] = [["quick-menu/close", { ...tracking, command }]];
  return closing.concat(events);
}

/** Those that can run now. */
export function commandEntries(read: Read, ids: readonly string[]): readonly QuickMenuEntry[] {
  const scene = sceneOf(read);
  return ids.flatMap((id) => {
    const command = commands.get(id);
    if (!command) return [];
    // `events` and `needs` stay behind; the entry gets only what the palette shows.
    const { events, needs, ...entry } = command;
    const sent = events(scene).map(([name]) => name);
    // `every` is true for an empty list, hence the check on the length first. One unavailable
    // event, or an unavailable `needs`, hides the whole command.
    return sent.length > 0 && sent.concat(needs ?? []).every(isAvailable) ? { ...entry, id } : [];
  });
}
