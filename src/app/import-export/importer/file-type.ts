const PPTX_TYPE = "application/vnd.openxmlformats-officedocument.presentationml.presentation";

/** By its name too: a system without an office program doesn't know the type. */
export function isPptxFile({ name, type }: File): boolean {
  return type === PPTX_TYPE || /\.pptx$/i.test(name);
}

/** The first of those dropped together; but one of another type among them gets all refused. */
export function fileToImport(files: readonly File[]): File | undefined {
  return files.find((file) => !isPptxFile(file)) ?? files[0];
}
