import { newTable } from "model/table/core";
import type { Block, BlockId, RichTextHtml, TableBlock } from "model/types";
import { block } from "playground/stories/slides/samples";
import type { Editor } from "../editor/support";
import { gate } from "../support/sync";

/** With these texts in its cells, and the frame that they take. */
export function tableOf(texts: readonly (readonly string[])[], own?: Partial<TableBlock>): TableBlock {
  const [rows, columns] = [texts.length, texts[0]?.length ?? 1];
  const cells = texts.map((row) => row.map((text) => (text && `<p>${text}</p>`) as RichTextHtml));
  const made = newTable({ rows, columns });
  const [width = 0, height = 0] = [made.sizes?.columns[0], made.sizes?.rows[0]];
  const place = [200, 200, columns * (width * 1920 + 2) + 2, rows * (height * 1080 + 2) + 2] as const;
  return block("table", place, { ...made, cells, ...own });
}

export const cell = (editor: Editor, row: number, column: number) =>
  editor.page.locator("#read-layer .table tr").nth(row).locator("td, th").nth(column);

/** The block as this window has it; without an id the last one of its type. */
export async function blockOf<Type extends Block["type"]>(editor: Editor, type: Type, id?: BlockId) {
  const found = (await editor.children()).findLast(
    (one) => "type" in one && one.type === type && (id ?? one.id) === one.id,
  );
  return found as Extract<Block, { readonly type: Type }> | undefined;
}

/** The words in the cells of the slide's table. */
export async function texts(editor: Editor): Promise<string[][] | undefined> {
  return (await blockOf(editor, "table"))?.cells.map((row) => row.map((html) => (html ?? "").replace(/<[^>]*>/g, "")));
}

/** The texts in a row of the slide's table that take a single line. */
export const wholeTexts = ({ page }: Editor, row: number): Promise<string[]> =>
  page
    .locator("#read-layer .table tr")
    .nth(row)
    .locator("p")
    .evaluateAll((texts) => {
      const linesOf = (text: Element) => {
        const range = document.createRange();
        range.selectNodeContents(text);
        return new Set(Array.from(range.getClientRects(), ({ top }) => top)).size;
      };
      return texts.filter((text) => linesOf(text) === 1).map((text) => text.textContent ?? "");
    });

export async function press(editor: Editor, ...keys: readonly string[]): Promise<void> {
  for (const key of keys) await editor.page.keyboard.press(key);
}

/**
 * What is changed from now on, but for the first changes, reaches the backend only when the way is opened again, after what
 * others have changed.
 */
export async function holdPushes({ page }: Editor, first = 0): Promise<() => void> {
  const { promise: opened, open } = gate();
  let free = first;
  // The route stays: taking it away can leave any other request of that moment without an answer.
  await page.route("**/push-transaction", (route) =>
    free-- > 0 ? route.continue() : opened.then(() => route.continue()),
  );
  return open;
}

export async function openSource(editor: Editor, title: string): Promise<void> {
  await editor.page.getByTestId("title-bar-add-chart-btn").click();
  await editor.page.getByTestId(`chart-popover-category-${title}`).click();
}

export async function chooseFile(editor: Editor, content: string | Buffer, name = "beds-sold.csv"): Promise<void> {
  await editor.page
    .getByTestId("chart-popover-upload-csv-input")
    .setInputFiles({ name, mimeType: "text/csv", buffer: Buffer.from(content) });
}

/** As another program would have put it on the clipboard. */
export async function paste(editor: Editor, text: string): Promise<void> {
  await editor.app.context.grantPermissions(["clipboard-read", "clipboard-write"]);
  await editor.page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
  await press(editor, "Control+v");
}
