import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { mergeDocs } from "app/text/editor/replace";
import type { Node } from "prosemirror-model";

/** Far more keys than can lie between a change and its return. */
const REMEMBERED = 500;

/** What a colleague's text was written over; nothing for other texts. */
export type OriginOf = (html: string) => string | undefined;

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
  /** Texts whose words are in what shows, unless they were taken out here. */
  private readonly seen = new Map<string, Node>();

  constructor(
    html: string | undefined,
    private readonly originOf: OriginOf,
  ) {
    this.stored = htmlToDoc(html);
    this.see(html, this.stored);
  }

  private see(html = "", doc: Node): void {
    this.seen.delete(html);
    this.seen.set(html, doc);
    const [oldest] = this.seen.keys();
    if (this.seen.size > REMEMBERED && oldest !== undefined) this.seen.delete(oldest);
  }

  send(doc: Node): void {
    this.sent = [...this.sent.slice(-REMEMBERED), doc];
    this.see(docToHtml(doc), doc);
  }

  /** The newest text known here that a colleague's comes from; others may have passed by unseen in between. */
  private baseOf(html = ""): Node | undefined {
    let origin = this.originOf(html);
    while (origin !== undefined && !this.seen.has(origin)) origin = this.originOf(origin);
    return origin === undefined ? undefined : this.seen.get(origin);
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
    const merged = mergeDocs(this.baseOf(html) ?? before, shown, this.stored);
    // Own words over the same ones keep it from showing. What follows from it must not be taken for an addition.
    if (merged !== shown) this.see(html, this.stored);
    const isOwn = !merged.eq(this.stored);
    if (isOwn) this.send(merged);
    return { shown: merged, unsaved: isOwn || isSaving };
  }

  /** A colleague's text that never showed, since an own save lay over it. */
  uncover(html: string, shown: Node): Received {
    const base = this.seen.has(html) ? undefined : this.baseOf(html);
    const merged = base ? mergeDocs(base, shown, htmlToDoc(html)) : shown;
    if (merged.eq(shown)) return { shown, unsaved: false };
    this.see(html, merged);
    this.send(merged);
    return { shown: merged, unsaved: true };
  }
}
