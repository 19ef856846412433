// A presentation opens with the side panel that it was left with on this device.
import type { OptionPanelId } from "app/editor/option-panels/core";
import { stored } from "lib/storage/local";
import type { DocumentId } from "model/types";

type Entry = readonly [DocumentId, OptionPanelId | "none"];

const KEPT = 200;
/**
 * An id added to `OptionPanelId` belongs here too, or a single entry with it makes the whole
 * stored list fail the check.
 */
const CHOICES: readonly unknown[] = ["none", "design", "animations", "comments", "speaker-notes"];

const entries = stored(
  "option-panels",
  (value): value is readonly Entry[] =>
    Array.isArray(value) && value.every((entry) => Array.isArray(entry) && CHOICES.includes(entry[1])),
);

export function rememberedPanel(documentId: DocumentId): OptionPanelId | undefined {
  const [, panel = "design"] = entries.current?.find(([id]) => id === documentId) ?? [];
  return panel === "none" ? undefined : panel;
}

/**
 * The document's old entry goes and the new one stands first, so none is there twice, and beyond
 * 200 the one remembered longest ago drops out.
 */
export function rememberPanel(documentId: DocumentId, panel: OptionPanelId | undefined): void {
  const others = entries.current?.filter(([id]) => id !== documentId) ?? [];
  entries.current = [[documentId, panel ?? "none"] as const, ...others].slice(0, KEPT);
}
