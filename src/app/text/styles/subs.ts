/*
 * Registers what views can subscribe to about styles: those of the document and the workspace, the
 * current slide's, and the state of the style editor. Each value is derived from the app state
 * through select, or from another subscription through read.
 */
import { objectsOfKind } from "app/documents/objects/core";
import { editorState } from "app/editor/db";
import { styleDraft } from "app/text/styles/db";
import { looksAlike, slidesWith, styleById, themeIdOf, workspaceKeyspace } from "app/text/styles/library";
import { documentStyles } from "model/presentation/resolve";
import { regSub } from "store/subs";

regSub("styles/all", ({ select }) => documentStyles(select((db) => db.document?.entities)));

regSub("styles/workspace", ({ read, select }) => {
  const objects = read("objects/keyspace", ["workspace", select((db) => workspaceKeyspace(db)[1])]);
  // map makes a new array, so sorting in place leaves the source as it was.
  return objectsOfKind(objects, "style")
    .map(({ id, style }) => ({ ...style, id }))
    .sort((a, b) => a.name.localeCompare(b.name));
});

regSub("styles/current", ({ select }) =>
  select((db) => {
    const slideId = editorState(db)?.currentSlideId;
    return db.document && slideId ? themeIdOf(db.document.entities, slideId) : undefined;
  }),
);

regSub("styles/slides", ({ select }, styleId) => slidesWith({ document: select((db) => db.document) }, styleId));

regSub("styles/has-updates", ({ read, select }, styleId) => {
  const style = select((db) => styleById(db, styleId));
  const twin = read("styles/workspace").find(({ id }) => id === style?.workspaceStyleId);
  // Undefined rather than false where the style or its workspace twin isn't found.
  return style && twin && !looksAlike(style, twin);
});

// Of several selected blocks the first decides; with none it is undefined.
regSub("styles/selected-block-type", ({ read }) => read("editor/selected-blocks")[0]?.type);

regSub("style-editor/open", ({ select }) => select((db) => styleDraft(db) !== undefined));
