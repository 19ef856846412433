import type { UploadedVariant } from "app/slides/fonts/core";

/** A family being put together; "fonts/confirm-upload" stores it. */
export interface FontUpload {
  readonly familyName: string;
  readonly files: readonly (UploadedVariant & { readonly key: string; readonly name?: string })[];
  readonly uploading: readonly { readonly key: string; readonly name: string }[];
  /** Names of files that are no fonts. */
  readonly rejected: readonly string[];
}

export type FontUploadFile = FontUpload["files"][number];

export const sameStyle = (a: FontUploadFile, b: FontUploadFile): boolean =>
  a.style === b.style && a.weight === b.weight;

const sameName = (a: string, b: string) => a.trim().toLowerCase() === b.trim().toLowerCase();

export const sameLabel = (a: FontUploadFile, b: FontUploadFile): boolean => sameName(a.label, b.label);

/** What the file shares with another one of the family. */
export function clashesOf(file: FontUploadFile, files: readonly FontUploadFile[]) {
  const others = files.filter(({ key }) => key !== file.key);
  return {
    style: others.some((other) => sameStyle(file, other)),
    label: others.some((other) => sameLabel(file, other)),
  };
}

/** `taken`: the names in the picker, which tells fonts apart by them. */
export function uploadProblems({ familyName, files }: FontUpload, taken: readonly string[]) {
  const clashes = files.map((file) => clashesOf(file, files));
  return {
    family: taken.some((name) => sameName(name, familyName)),
    style: clashes.some(({ style }) => style),
    label: clashes.some(({ label }) => label),
  };
}

/** All has arrived and has a name. */
export function isComplete({ familyName, files, uploading }: FontUpload): boolean {
  const names = [familyName, ...files.map(({ label }) => label)];
  return files.length > 0 && uploading.length === 0 && names.every((name) => name.trim() !== "");
}
