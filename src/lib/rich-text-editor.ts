// What features touch of the editing engine. The code takes the engine's own types, which have all of this.

export interface EditorMark {
  readonly type: { readonly name: string };
  readonly attrs: Readonly<Record<string, unknown>>;
}

export interface EditorNode {
  readonly type: { readonly name: string };
  readonly attrs: Readonly<Record<string, unknown>>;
  readonly marks: readonly EditorMark[];
  readonly isText: boolean;
  readonly isLeaf: boolean;
  readonly nodeSize: number;
  readonly textContent: string;
  readonly childCount: number;
  child(index: number): EditorNode;
}

export interface EditorSelection {
  readonly from: number;
  readonly to: number;
  readonly empty: boolean;
}

export interface EditorTransaction {
  readonly doc: EditorNode;
  readonly docChanged: boolean;
  readonly selection: EditorSelection;
}

export interface EditorState {
  readonly doc: EditorNode;
  readonly selection: EditorSelection;
  readonly tr: EditorTransaction;
  apply(transaction: EditorTransaction): EditorState;
}
