/*
 * Derives what the layout ideas strip reads from the store: the state for the slide in view, the
 * recorded runs and the folder that takes feedback. The folder is found by name in two steps,
 * first the workspace and then an entry in it, and either step may find nothing.
 */
import { objectsOfKind } from "app/documents/objects/core";
import { suggestionState } from "app/editor/suggestions/core";
import { regSub } from "store/subs";

/** Where those who look after the ideas collect what is said about them. */
export function feedbackWorkspace<Workspace extends { readonly name: string }>(workspaces: readonly Workspace[]) {
  return workspaces.find(({ name }) => name === "Ostrel");
}

regSub("suggestions/current", ({ read, select }) => {
  const [slideId, template] = [read("editor/current-slide-id"), read("templates/current-template")];
  return select((db) => (slideId && template ? suggestionState(db, slideId, template.id) : undefined));
});

regSub("suggestions/runs", ({ select }) => select((db) => db.suggestions?.runs) ?? []);

regSub("suggestions/feedback-folder-id", ({ read }) => {
  const workspace = feedbackWorkspace(read("workspaces/list"));
  const entries = workspace
    ? objectsOfKind(read("objects/keyspace", ["workspace", workspace.workspaceId]), "dirent")
    : [];
  // "mim" has to be the last word of the name, in lower case: "mim" and "Team mim" match, "Xmim"
  // and "mim 2" don't. Of several matches the first in the list counts.
  return entries.find(
    ({ entryType, name, trashedAt }) => entryType !== "document" && /(^| )mim$/.test(name) && !trashedAt,
  )?.id;
});
