export { printOwnContent, readOwnContent } from "app/editor/clipboard/own-content";
export { copiedTable, copiedWords, isTableText, pasteEvent, structuredPasteEvent } from "app/editor/clipboard/rules";
export { type PasteInfo, readPaste } from "app/editor/clipboard/source";
