import type { BlockId } from "model/types";
import type { Editor } from "tests/editor/support";
import { eventually } from "tests/support/browser";

export const writing = ({ page }: Editor) => page.getByTestId("text-editor-v2").getByRole("textbox");

/** With the caret at the end of the text. */
export async function writeIn(editor: Editor, id: BlockId): Promise<void> {
  await editor.click(editor.block(id), { count: 2 });
  await writing(editor).waitFor();
  await editor.page.keyboard.press("Control+End");
}

export async function press({ page }: Editor, ...keys: readonly string[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key);
}

/** Writes in place of all that the text says, and leaves it. */
export async function rewrite(editor: Editor, id: BlockId, words: string): Promise<void> {
  await writeIn(editor, id);
  await press(editor, "Control+a");
  await editor.page.keyboard.insertText(words);
  await press(editor, "Escape", "Escape");
}

/** The stored text, without what every link has. */
export function bodyOf(editor: Editor, id: BlockId) {
  return eventually(async () => {
    const block = await editor.app.sub("editor/block", id);
    return block && "body" in block ? block.body?.replace(/ target="[^>]*?\(\);"/g, "") : undefined;
  });
}

/** The browser tells the editor of a moved caret a moment after the key. */
export function selectionOf(editor: Editor, id: BlockId) {
  return eventually(() => editor.app.sub("text-editor/selection", id));
}
