import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { mergeTexts } from "model/rich-html/merge";
import type { Node } from "prosemirror-model";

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

  /**
   * What to show now that `html` is stored. Unsaved when own keys were laid over a foreign text, or when a save without
   * that text may still be waiting.
   */
  receive(html: string | undefined, shown: Node): Received {
    const before = this.stored;
    const own = this.sent.findLastIndex((doc) => docToHtml(doc) === html);
    this.stored = this.sent[own] ?? htmlToDoc(html);
    const echo = own >= 0 ? own : this.sent.findLastIndex((doc) => doc.eq(this.stored));
    this.sent = this.sent.slice(echo + 1);
    if (echo >= 0 || before.eq(this.stored)) return { shown, unsaved: false };
    const isSaving = this.sent.length > 0;
    this.sent = [];
    if (shown.eq(before)) return { shown: this.stored, unsaved: isSaving };
    const merged = htmlToDoc(mergeTexts(docToHtml(before), docToHtml(this.stored), docToHtml(shown)));
    this.send(merged);
    return { shown: merged, unsaved: true };
  }
}
