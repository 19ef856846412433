/*
 * Adds the library's part to the app state, absent until something is first written to it, with a
 * reader and a writer.
 */
import type { LibraryUpload } from "app/dashboard/library/core";
import type { AppState } from "app/state";
import type { Subs } from "store/registry";

export interface LibraryState {
  /** Of all workspaces, in the order in which they were chosen. */
  readonly uploads?: readonly LibraryUpload[];
  readonly renaming?: Subs["library/renaming"][1];
}

declare module "app/state" {
  interface AppState {
    readonly library?: LibraryState;
  }
}

/**
 * One constant array, so that repeated reads without uploads return the same reference.
 */
const NONE: readonly LibraryUpload[] = [];

export const uploadsOf = (db: AppState): readonly LibraryUpload[] => db.library?.uploads ?? NONE;

/**
 * Keys not given stay; `renaming: undefined` clears that one.
 */
export function withLibrary(db: AppState, changes: LibraryState): AppState {
  return { ...db, library: { ...db.library, ...changes } };
}
