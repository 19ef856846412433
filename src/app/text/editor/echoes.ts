import { Ancestors } from "app/text/editor/ancestors";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import type { Node } from "prosemirror-model";

/** Far more keys than can lie between a change and its return. */
const REMEMBERED = 500;

/** Tells an editor's own texts, when they come back from where they are stored, from those of other people. */
export class Echoes {
  /** Not back yet, oldest first. */
  private sent: Node[] = [];
  private stored: Node;
  readonly ancestors = new Ancestors();

  constructor(stored: Node) {
    this.stored = stored;
  }

  send(doc: Node): void {
    this.sent = [...this.sent.slice(-REMEMBERED), doc];
  }

  /** What to show now that `html` is stored. `unsaved`: own keys were laid over a foreign text, which must be saved anew. */
  receive(html: string | undefined, shown: Node): { readonly shown: Node; readonly unsaved: boolean } {
    const base = this.stored;
    const own = this.sent.findLastIndex((doc) => docToHtml(doc) === html);
    this.stored = this.sent[own] ?? htmlToDoc(html);
    const echo = own >= 0 ? own : this.sent.findLastIndex((doc) => doc.eq(this.stored));
    this.sent = this.sent.slice(echo + 1);
    if (echo >= 0) this.ancestors.leave(base);
    if (echo >= 0 || base.eq(this.stored)) return { shown, unsaved: false };
    this.sent = [];
    const merged = this.ancestors.merge(base, shown, this.stored);
    return { shown: merged, unsaved: !merged.eq(this.stored) };
  }
}
