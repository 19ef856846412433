export { installFontFaces } from "app/slides/fonts/faces";
export { uploadFontFile } from "app/slides/fonts/upload-file";
