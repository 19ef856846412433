import type { ForeignText } from "app/text/editor/db";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { lettersBefore } from "app/text/editor/replace";
import { mergeTexts } from "model/rich-html/merge";
import type { Node } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";

/** Far more keys than can lie between a change and its return. */
const REMEMBERED = 500;

/** `unsaved`: it must be saved anew. */
interface Received {
  readonly shown: Node;
  readonly unsaved: boolean;
}

/** Tells an editor's own texts, when they come back from where they are stored, from those of other people. */
export class Echoes {
  /** Not back yet, oldest first. */
  private sent: Node[] = [];
  private stored: Node;

  constructor(html: string | undefined) {
    this.stored = htmlToDoc(html);
  }

  send(doc: Node): void {
    this.sent = [...this.sent.slice(-REMEMBERED), doc];
  }

  /** Whether it is one of these. */
  private takeBack(html: string | undefined): boolean {
    const own = this.sent.findLastIndex((doc) => docToHtml(doc) === html);
    const stored = this.sent[own] ?? htmlToDoc(html);
    const echo = own >= 0 ? own : this.sent.findLastIndex((doc) => doc.eq(stored));
    if (echo < 0) return false;
    this.stored = stored;
    this.sent = this.sent.slice(echo + 1);
    return true;
  }

  /**
   * What to show now that `html` is stored. Unsaved when own keys were laid over a foreign text, or when a save without
   * that text may still be waiting. `foreign`: a colleague has made it, though one may have written the very same.
   */
  receive(
    html: string | undefined,
    { doc: shown, selection }: Pick<EditorState, "doc" | "selection">,
    foreign?: Pick<ForeignText, "before" | "lastBegun">,
  ): Received {
    // Their text may come before one's own, on which it rests, has been back.
    const isOwn = this.takeBack(foreign ? foreign.before : html);
    if (isOwn && !foreign) return { shown, unsaved: false };
    const before = this.stored;
    this.stored = htmlToDoc(html);
    if (before.eq(this.stored)) return { shown, unsaved: false };
    const isSaving = this.sent.length > 0;
    this.sent = [];
    if (shown.eq(before)) return { shown: this.stored, unsaved: isSaving };
    const writing = { caret: lettersBefore(shown, selection.head), lastBegun: foreign?.lastBegun ?? "other" } as const;
    const merged = htmlToDoc(mergeTexts(docToHtml(before), docToHtml(this.stored), docToHtml(shown), writing));
    this.send(merged);
    return { shown: merged, unsaved: true };
  }
}
