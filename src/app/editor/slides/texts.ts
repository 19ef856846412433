/*
 * Holds the wording for the slide list, its menu and its questions and alerts. Texts that depend
 * on a number are functions choosing between singular and plural; the others are plain strings,
 * some with a place in braces for a value.
 */
import { translator } from "app/services/l10n";

type Count = { count: number };
/**
 * One slide isn't counted but pointed at: 1 gives "this slide", 3 gives "3 slides".
 */
const slides = (count: number) => (count === 1 ? "this slide" : `${count} slides`);

/**
 * Links, the slides they are on and the slides deleted are counted separately. With count 1, links
 * 2 and numbers 3 and 5 the warning reads "2 links on slides 3, 5 lead to it and will stop
 * working."
 */
export const t = translator({
  "slides/delete-question": ({ count }: Count) => `Delete ${slides(count)}?`,
  "slides/delete-links": ({ count, links, numbers }: Count & { links: number; numbers: readonly number[] }) =>
    `${links === 1 ? "A link" : `${links} links`} on ${numbers.length === 1 ? "slide" : "slides"} ${numbers.join(", ")} ` +
    `${links === 1 ? "leads" : "lead"} to ${count === 1 ? "it" : "them"} and will stop working.`,
  "slides/delete-confirm": ({ count }: Count) => (count === 1 ? "Delete slide" : "Delete slides"),
  "slides/deleted": ({ count }: Count) => (count === 1 ? "Slide deleted" : `${count} slides deleted`),
  "slides/taken-away": "Somebody has deleted a slide that you were working on.",
  "slides/show-deleted": "Show deleted slides",
  "slide-list/label": "Slides",
  "slide-list/slide": "Slide {number}",
  "slide-list/skipped-slide": "Slide {number}, skipped",
  "slides/undo": "Undo",
  "slides/add": "Add slide",
  "slides/new": "New slide",
  "slides/skip": "Skip slide",
  "slides/skipped": "Skipped when presenting",
  "slides/recorded": "Has a recording",
  "slides/cut": "Cut",
  "slides/copy": "Copy",
  "slides/paste": "Paste",
  "slides/duplicate": "Duplicate",
  "slides/delete": "Delete",
  "slides/assign": "Assign to…",
  "slides/change-style": "Change style…",
  "slides/copy-link": "Copy link to slide",
  "slides/inspect": "Inspect",
  "slides/status": "Status: {status}",
  "slides/assigned-to": "Assigned to {name}",
  "slides/somebody": "Somebody",
});
