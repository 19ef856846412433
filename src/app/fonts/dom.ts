export { installFontFaces } from "app/fonts/faces";
export { uploadFontFile } from "app/fonts/upload-file";
