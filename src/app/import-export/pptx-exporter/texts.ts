/*
 * Wording for the PowerPoint export, from progress to failure, and for elements it can't handle;
 * the incomplete text is a function so that 1 gives "1 element" and 3 gives "3 elements".
 */
import { translator } from "app/services/l10n";

export const t = translator({
  "unsupported/note": "We don't support exporting this element yet.",
  "unsupported/learn-more": "Learn more",
  "unsupported/short": "Unsupported",
  "pptx/exporting": "Exporting “{title}” as a PowerPoint file…",
  "pptx/export-running": "An export is running already. Wait until its file is there.",
  "pptx/exported": "Your PowerPoint file is saved",
  "pptx/export-incomplete": ({ count }: { count: number }) =>
    `Your PowerPoint file is saved, but ${count === 1 ? "1 element" : `${count} elements`} couldn’t be exported`,
  "pptx/export-failed": "The PowerPoint file couldn’t be made",
});
