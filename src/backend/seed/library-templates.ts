import { readFileSync } from "node:fs";
import type { Backend } from "backend/context";
import { type DemoPerson, demoPeople, demoWorkspaces } from "backend/seed/cast";
import { reword } from "backend/seed/compose/changes";
import { storeDeck } from "backend/seed/store-deck";
import { daysAgo } from "backend/seed/time";
import { resourcePath } from "backend/settings";
import { findMember } from "backend/workspaces/members";
import type { DocumentId, EntityMap } from "model/types";

export interface LibraryTemplate {
  readonly documentId: DocumentId;
  readonly name: string;
  readonly by: DemoPerson;
  /** Days since it was made and published. */
  readonly age: number;
  readonly entities: EntityMap;
  /** Words that were changed afterwards. */
  readonly unpublished?: readonly [before: string, after: string];
}

export function seedLibraryTemplates(backend: Backend): void {
  const templates: readonly LibraryTemplate[] = JSON.parse(
    readFileSync(resourcePath("templates", "library.json"), "utf8"),
  );
  for (const { by, age, unpublished, ...template } of templates) {
    // In a database that has been in use, its maker may have left, or the workspace be gone.
    if (!findMember(backend, demoWorkspaces.vesper.workspaceId, demoPeople[by].userId)) continue;
    const made = { by, at: daysAgo(age) };
    const history = unpublished && [{ by, at: daysAgo(16), change: reword(...unpublished) }];
    storeDeck(backend, { ...template, documentType: "template", made, published: made, history });
  }
}
