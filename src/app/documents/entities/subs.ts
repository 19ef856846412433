/*
 * Lets views read the open document from the state: its id, its entities, and the values derived
 * from both. Until something is loaded, the single values are undefined and the list of entities
 * is empty.
 */
import { entitiesOfKind, resolveDocument } from "model/entities/read";
import { regSub } from "store/subs";

regSub("document/current-id", ({ select }) => select((db) => db.document?.id));

regSub("document/loaded-id", ({ select }) =>
  select(({ document }) => (document?.entities[document.id]?.kind === "document" ? document.id : undefined)),
);

regSub("document/current", ({ read, select }) => {
  const id = read("document/current-id");
  const entities = select((db) => db.document?.entities);
  return id && entities ? resolveDocument(entities, id) : undefined;
});

regSub("document/entities", ({ select }, kind) => {
  const entities = select((db) => db.document?.entities) ?? {};
  // An entity may hold attributes and still lack a kind; those are left out.
  return kind ? entitiesOfKind(entities, kind) : Object.values(entities).filter((entity) => entity.kind);
});

regSub("document/template-id", ({ select }) => {
  const root = select(({ document }) => document?.entities[document.id]);
  return root?.kind === "document" ? root.templateId : undefined;
});
