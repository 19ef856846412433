// A colleague's save that is on its way when an editor closes has not seen its last keys, and is stored over them.
import { entityById } from "app/documents/entities/core";
import type { TextEditorId } from "app/text/editor/core";
import { watchForeignText } from "app/text/editor/covered";
import type { Echoes } from "app/text/editor/echoes";
import { docToHtml } from "app/text/editor/html";
import type { RichTextHtml } from "model/types";
import type { Node } from "prosemirror-model";
import { afterEvent } from "store/events";
import { getState } from "store/state";

/** Longer than a save takes on a slow network, and a colleague's covered words wait. */
const GUARDED_MS = 8000;

export interface EditedText {
  readonly doc: Node;
  readonly echoes: Echoes;
}

const guards = new Map<TextEditorId, () => EditedText>();

/** Nothing when the block or slide is gone. */
function storedText(id: TextEditorId): { readonly html?: RichTextHtml } | undefined {
  const entity = entityById(getState(), id);
  if (entity?.kind === "slide") return { html: entity.notes };
  return entity && { html: "body" in entity ? entity.body : undefined };
}

/** Goes on in a closed editor's place for a while, and saves its words again where they are missing. */
export function guardLastKeys(id: TextEditorId, text: EditedText, save: (html: RichTextHtml) => void): void {
  const { echoes } = text;
  let { doc } = text;
  let latest = storedText(id)?.html;

  function take({ shown, unsaved }: ReturnType<Echoes["receive"]>): void {
    doc = shown;
    if (unsaved) save(docToHtml(doc));
  }
  function follow(): void {
    const stored = storedText(id);
    if (!stored) end();
    else if (stored.html !== latest) {
      latest = stored.html;
      take(echoes.receive(latest, doc));
    }
  }
  function end(): EditedText {
    clearTimeout(timer);
    stopFollowing();
    stopWatching();
    guards.delete(id);
    return { doc, echoes };
  }
  const timer = setTimeout(end, GUARDED_MS);
  const stopFollowing = afterEvent(follow);
  const stopWatching = watchForeignText(id, (html) => take(echoes.uncover(html, doc)));
  guards.set(id, end);
}

/** For the next editor of the same text, which takes over. */
export const takeGuardedText = (id: TextEditorId): EditedText | undefined => guards.get(id)?.();
