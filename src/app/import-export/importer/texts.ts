/*
 * Holds the importer's English texts and makes the `t` that gives them out by key. A text with
 * `{name}` or `#[link]` has a place to be filled, so a new wording must keep that mark. The three
 * texts for notes are set into HTML as they stand, where a "<" or "&" would be read as markup.
 */
import { translator } from "app/services/l10n";

/**
 * A text that depends on a number is a function: a count of 1 gives "1 element", 3 gives "3
 * elements".
 */
export const t = translator({
  "importer/title": "Import from PowerPoint",
  "importer/description": "Your file becomes a presentation that you can edit together. #[link]",
  "importer/help": "What comes along",
  "importer/drop": "Drop a #[extension] file here",
  "importer/choose": "Choose a file",
  "importer/working": "Bringing in slides, pictures and notes",
  "importer/goes-on": "You can close this. The import goes on.",
  "importer/complete": "Everything came along",
  "importer/location": "The presentation is in “{name}”.",
  "importer/incomplete": ({ count }: { count: number }) =>
    count === 1
      ? "1 element couldn’t be brought along. #[link]"
      : `${count} elements couldn’t be brought along. #[link]`,
  "importer/open": "Open",
  "importer/failed": "The file couldn’t be imported. Check that it opens without a password, and #[retry].",
  "importer/offline": "The file couldn’t be imported without a connection. Once you’re back online, #[retry].",
  "importer/retry": "try again",
  "importer/wrong-type": "Only .pptx files can be imported. Save yours in that format first.",
  "importer/imported-alert": "Your PowerPoint file was imported into “{name}”.",
  "importer/failed-alert": "“{name}” couldn’t be imported. Check that it opens without a password, and try again.",
  "importer/offline-alert": "“{name}” couldn’t be imported without a connection. Try again once you’re back online.",
  "importer/no-place": "You can’t add presentations to this workspace. Switch to one of your own.",
  "importer/note": "We don't support importing this element yet.",
  "importer/note-link": "Learn more",
  "importer/note-short": "Unsupported",
  "importer/style-name": "Imported style",
});
