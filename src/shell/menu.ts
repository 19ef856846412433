/*
 * Turns menu descriptions into items the host can show. Page templates are converted recursively,
 * and a click sends the item's event back to the window the menu was built for; undo and redo
 * first ask the host whether a text field there has the focus. Right-click menus are put together
 * here from what was clicked, the platform and the release stage.
 */
import type { NativeMenuItem } from "api/shell";
import type { HostMenuItem, HostWindow, RightClickTarget } from "host/types";
import { entry } from "lib/config";
import { openExternal } from "shell/deep-links";
import { logAndNotify } from "shell/exception-tracker";
import { sendToRenderer } from "shell/ipc";
import { state } from "shell/state";
import { urlParams } from "shell/url";

async function choose({ role, dispatchEvent }: NativeMenuItem, window: HostWindow): Promise<void> {
  const isUndoOrRedo = role === "undo" || role === "redo";
  // A host without menus gives undefined here, which counts as no focus, so the event is sent.
  if (isUndoOrRedo && (await state.host.menus?.hasTextFocus(window))) await window.perform(role);
  else if (dispatchEvent) sendToRenderer(dispatchEvent, window);
}

/** Items with an event send it to the window when clicked; undo and redo go to a focused text field first. */
export function buildMenu(template: readonly NativeMenuItem[], window: HostWindow): readonly HostMenuItem[] {
  return template.map((item) => {
    const { role, dispatchEvent, submenu, ...rest } = item;
    // An event wins over a role: if both were passed on, the host could act by itself and the page
    // would not hear of it. An item with neither gets no action.
    const action = dispatchEvent ? { click: () => void choose(item, window).catch(logAndNotify) } : role && { role };
    return { ...rest, ...action, ...(submenu && { submenu: buildMenu(submenu, window) }) };
  });
}

const separator: HostMenuItem = { type: "separator" };

/**
 * Gives a list in both cases, so that it can be spread into the menu.
 */
const when = (applies: unknown, ...items: readonly HostMenuItem[]) => (applies ? items : []);

function rightClickItems(target: RightClickTarget): readonly HostMenuItem[] {
  const { editable, selectedText, misspelledWord = "", linkUrl } = target;
  // A selection of nothing but white space counts as no text.
  const hasText = selectedText.trim() !== "";
  const searchUrl = `https://www.google.com/search${urlParams({ q: selectedText })}`;
  return [
    ...target.suggestions.map((word) => ({ label: word, click: () => target.replaceMisspelling(word) })),
    separator,
    ...when(misspelledWord && editable && hasText, {
      label: "Add to Dictionary",
      click: () => target.addToDictionary(misspelledWord),
    }),
    ...when(entry("mac") && hasText && !linkUrl, {
      label: `Look Up “${selectedText}”`,
      click: () => target.lookUpSelection(),
    }),
    ...when(hasText, { label: "Search with Google", click: () => openExternal(searchUrl) }),
    separator,
    ...when(editable, { role: "cut" }, { role: "copy" }, { role: "paste" }, separator),
    ...when(entry("release_stage_group") === "dev", { label: "Inspect Element", click: () => target.inspect() }),
    separator,
    ...when(editable, { role: "services" }),
  ];
}

/** Spelling, look-up and edit items for right clicks, where the host has no such menu of its own. */
export function attachContextMenu(window: HostWindow): void {
  // The host calls the function at each right click, so the items follow the current target.
  state.host.menus?.onRightClick(window, rightClickItems);
}
