import { uuidOf } from "backend/objects/ids";
import type { EditorId } from "model/types";

/** Ids of the first start come from names, so that they are the same in every database and in every file made from the seed. */
export function seedId(...words: readonly string[]): string {
  return uuidOf("seed", ...words);
}

function person(key: string, name: string, email: string, note: string) {
  return { userId: seedId("user", key), editorId: seedId("personal-editor", key), name, email, note };
}

/** The first is the demonstration account. */
export const demoPeople = {
  mara: person("mara", "Mara Lindqvist", "mara@vesper.example", "Owner"),
  tomas: person("tomas", "Tomas Okafor", "tomas@vesper.example", "Admin"),
  mira: person("mira", "Mira Sato", "mira@vesper.example", "Member"),
  jonas: person("jonas", "Jonas Berg", "jonas@vesper.example", "Member"),
  leyla: person("leyla", "Leyla Demir", "leyla@vesper.example", "Member"),
  bram: person("bram", "Bram Maximiliaan van Oosterhout-Featherstonehaugh", "bram@vesper.example", "Member"),
  petra: person("petra", "Petra Novak", "petra@harbour.example", "Guest"),
  /** Has given no name yet, may join "vesper" by her domain and "studio" by an invitation. */
  noor: person("noor", "noor@vesper.example", "noor@vesper.example", "New here"),
};

export type DemoPerson = keyof typeof demoPeople;

export const demoWorkspaces = {
  /** Full: everybody at vesper.example but Noor. */
  vesper: { workspaceId: seedId("workspace", "vesper"), name: "Vesper Line" },
  /** Empty, Mara's own, on the free plan. */
  studio: { workspaceId: seedId("workspace", "studio"), name: "Night School" },
  /** The developers' pages look for this name. */
  ostrel: { workspaceId: seedId("workspace", "ostrel"), name: "Ostrel" },
};

export type DemoWorkspace = keyof typeof demoWorkspaces;

export function demoEditorId(person: DemoPerson, workspace: DemoWorkspace = "vesper"): EditorId {
  return seedId("editor", workspace, person);
}
