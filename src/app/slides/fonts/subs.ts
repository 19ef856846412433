/*
 * Finds font families in the state. One query gathers the workspace's live, usable fonts; the
 * other resolves a CSS name, falling back on the first when neither the built-in families nor the
 * documents have it.
 */
import { isLive } from "api/objects";
import { builtInFamily, isUsableFamily } from "app/slides/fonts/core";
import { familiesByCssName } from "model/text-style";
import { regSub } from "store/subs";

regSub("fonts/workspace-families", ({ select }) => {
  const objects = select((db) => db.objects.workspace?.[db.workspaces.currentId ?? ""]);
  return Object.entries(objects ?? {})
    .flatMap(([id, object]) => (isLive(object, "font") ? { ...object.data, id } : []))
    .filter(isUsableFamily);
});

regSub("fonts/family", ({ read, select }, name) => {
  const builtIn = builtInFamily(name);
  if (builtIn) return builtIn;
  // A document carries the uploaded families that it uses, for readers outside the workspace.
  const id = String(name).replace(/^font-/, "");
  // "font-abc" is looked up as entity "abc", in the main document first.
  const own = select((db) => db.document?.entities[id] ?? db.secondaryDocument?.entities[id]);
  return own?.kind === "font" && isUsableFamily(own)
    ? own
    : familiesByCssName(read("fonts/workspace-families")).get(name);
});
