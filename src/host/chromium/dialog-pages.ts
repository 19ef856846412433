/*
 * Builds the whole HTML of the host's message and file dialogs as strings, keeping no state. Both
 * kinds pass their body to one frame, which adds the head, the script and a form around it.
 * Buttons, file choices and folder links all end in a navigation to the same path with a new
 * query. The dialog code lets "folder" queries load and takes any other non-empty query as the
 * answer.
 */
import type { HostDialogs, HostOptions } from "host/types";
import { escapeHtml } from "lib/text/format";
import { formatDate } from "lib/time";

export type FileDialog = Parameters<HostDialogs["openFile"]>[0];
export type MessageDialog = Parameters<HostDialogs["showMessage"]>[0];
type Look = HostOptions["look"];

export interface FolderEntry {
  readonly name: string;
  readonly path: string;
  readonly isFolder: boolean;
  /**
   * Last change in milliseconds since 1970.
   */
  readonly time: number;
}

export interface FolderListing {
  readonly folder: string;
  /** Nothing at the top of a drive. */
  readonly parent?: string;
  /** Nothing when the folder can't be read. */
  readonly entries?: readonly FolderEntry[];
}

const icon = (drawing: string) => `<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${drawing}"/></svg>`;
const ICONS = {
  up: icon("m5 12 7-7 7 7M12 19V5"),
  folder: icon("M4 20h16a2 2 0 0 0 2-2V8a2 2 0 0 0-2-2h-8l-2-3H4a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2z"),
  file: icon("M15 2H6a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V7zM14 2v4a2 2 0 0 0 2 2h4"),
};

/**
 * Runs in the head, before the form exists, so it listens on the window and looks elements up only
 * when an event comes. A double click submits what its first click has selected. "?cancel" holds
 * neither "button" nor "file", so it counts as the last button or as no file.
 */
const PAGE_SCRIPT = `
  document.documentElement.dataset.theme = matchMedia("(prefers-color-scheme: dark)").matches ? "dark" : "light";
  addEventListener("keydown", (event) => {
    if (event.key !== "Escape") return;
    // To the browser the key means "stop loading".
    event.preventDefault();
    location.replace("?cancel");
  });
  addEventListener("dblclick", ({ target }) => target.closest("label") && document.forms[0].requestSubmit());
  addEventListener("change", () => { document.querySelector(".action").disabled = false; });`;

/**
 * The form has no action or method, so submitting it replaces the query of the current address
 * with its fields. The body goes in as it is: callers must escape their text.
 */
function page(title: string, look: Look, body: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<title>${escapeHtml(title)}</title>
<link rel="icon" href="${escapeHtml(look.icon)}">
<link rel="stylesheet" type="text/css" href="${escapeHtml(look.styleSheet)}">
<script>${PAGE_SCRIPT}</script>
<form class="host-dialog">${body}</form>
</html>`;
}

/** Answers by going to "?button=<index>". */
export function messagePage({ message, buttons }: MessageDialog, title: string, look: Look): string {
  const [heading = "", ...paragraphs] = message.split("\n\n").map(escapeHtml);
  const button = (label: string, index: number) =>
    `<button class="button medium${index === 0 ? ' action" autofocus' : '"'} name="button" value="${index}">${escapeHtml(label)}</button>`;
  // Indexes are given before the reversal. ["Delete", "Cancel"] shows Cancel first, yet Delete
  // still answers 0 and has the focus.
  return page(
    title,
    look,
    `<h1>${heading}</h1>
    <div class="host-dialog-text">${paragraphs.map((text) => `<p>${text}</p>`).join("")}</div>
    <footer>${buttons.map(button).reverse().join("")}</footer>`,
  );
}

/**
 * Encoding keeps "&" and "#" within the value: "/a&b" becomes "?folder=%2Fa%26b".
 */
const folderLink = (folder: string) => `?folder=${encodeURIComponent(folder)}`;

function entryRow({ name, path, isFolder, time }: FolderEntry): string {
  const label = `<span class="host-dialog-name" title="${escapeHtml(name)}">${escapeHtml(name)}</span>`;
  if (isFolder) return `<a href="${folderLink(path)}">${ICONS.folder}${label}</a>`;
  const choice = `<input type="radio" name="file" value="${escapeHtml(path)}">`;
  return `<label>${choice}${ICONS.file}${label}<time>${formatDate(time, "date-time")}</time></label>`;
}

function entryRows({ entries }: FolderListing, { filter }: FileDialog): string {
  if (!entries) return "<p>This folder can't be opened.</p>";
  // An empty list joins to "", which is falsy and brings up the sentence instead.
  return entries.map(entryRow).join("") || `<p>There are no ${escapeHtml(filter.name)} in this folder.</p>`;
}

/** Answers by going to "?file=<path>"; "?folder=<path>" shows another folder. */
export function filePage(dialog: FileDialog, listing: FolderListing, look: Look): string {
  const { folder, parent } = listing;
  const { name, extensions } = dialog.filter;
  const up = parent ? `<a href="${folderLink(parent)}" aria-label="Up one folder">${ICONS.up}</a>` : "";
  // The action button has no name, so the query holds just the chosen file. It stays disabled
  // until a choice is made.
  return page(
    dialog.title,
    look,
    `<h1>${escapeHtml(dialog.title)}</h1>
    <nav>${up}<span class="host-dialog-name" title="${escapeHtml(folder)}">${escapeHtml(folder)}</span></nav>
    <div class="host-dialog-files" role="radiogroup" aria-label="${escapeHtml(name)}">${entryRows(listing, dialog)}</div>
    <footer>
      <span>${escapeHtml(`${name} (${extensions.map((extension) => `.${extension}`).join(", ")})`)}</span>
      <button class="button medium" type="button" onclick="location.replace('?cancel')">Cancel</button>
      <button class="button medium action" disabled>${escapeHtml(dialog.buttonLabel)}</button>
    </footer>`,
  );
}
