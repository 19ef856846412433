/*
 * Lists a person's Google spreadsheets and loads the one that is picked into the spreadsheet
 * importer. Opening one fetches no cells by itself: the importer is handed a `load` function that
 * closes over the token and the id, and the request goes out when that is called. The answer is
 * checked against the schema, cut down to grid sheets and turned into filled rows.
 */
import { fillRows, type ImportTarget, type Sheet } from "app/data/chart/data-import";
import { fetchFromGoogle } from "app/data/sources/requests";
import { logger } from "lib/logging";
import { dispatch } from "store/events";
import * as z from "zod/mini";

const log = logger("app/data/sources/google-sheets");
const SPREADSHEETS = "mimeType='application/vnd.google-apps.spreadsheet'";

/**
 * A list may be absent, so that an empty sheet or row passes the check; the readers below fall
 * back to an empty array.
 */
const list = <Item extends z.ZodMiniType>(item: Item) => z.optional(z.array(item));
const files = z.object({ files: z.array(z.object({ id: z.string(), name: z.string() })) });
const spreadsheet = z.object({
  sheets: list(
    z.object({
      properties: z.object({ title: z.string(), sheetType: z.string() }),
      data: list(
        z.object({ rowData: list(z.object({ values: list(z.object({ formattedValue: z.optional(z.string()) })) })) }),
      ),
    }),
  ),
});

export type SpreadsheetFile = z.infer<typeof files>["files"][number];

export async function listSpreadsheets(token: string): Promise<readonly SpreadsheetFile[]> {
  return (await fetchFromGoogle(`/drive/v3/files?q=${encodeURIComponent(SPREADSHEETS)}`, token, files)).files;
}

/** Those that hold cells. */
function spreadsheetSheets({ sheets = [] }: z.infer<typeof spreadsheet>): readonly Sheet[] {
  if (sheets.length === 0) log.warn("No sheets found in document.");
  return sheets
    .filter(({ properties }) => properties.sheetType === "GRID")
    .map(({ properties, data }) => ({
      name: properties.title,
      data: fillRows((data?.[0]?.rowData ?? []).map(({ values = [] }) => values.map((cell) => cell.formattedValue))),
    }));
}

async function fetchSheets(token: string, id: string): Promise<readonly Sheet[]> {
  try {
    // Without `includeGridData` the answer leaves the cells out, and each sheet would look empty.
    const path = `/v4/spreadsheets/${encodeURIComponent(id)}?includeGridData=true`;
    const sheets = spreadsheetSheets(await fetchFromGoogle(path, token, spreadsheet));
    // Also met when sheets exist but none is a grid, which the warning above doesn't cover. Thrown
    // inside the `try`, so that it is logged and shown like a failed request.
    if (sheets.length === 0) throw new Error("It has no sheet with cells.");
    return sheets;
  } catch (error) {
    log.error("Failed to fetch Google Spreadsheet:", error);
    dispatch(["alerts/show", { type: "google/spreadsheet-failed", timeout: 8000 }]);
    throw error;
  }
}

/** Reports never hold the id itself. */
async function hashId(id: string): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest("SHA-256", new TextEncoder().encode(id)));
  // Two digits for each byte, so 10 gives "0a" and the text has 64 characters.
  return [...digest].map((byte) => byte.toString(16).padStart(2, "0")).join("");
}

export async function openSpreadsheet(
  token: string,
  { id, name }: SpreadsheetFile,
  { chartId }: ImportTarget,
): Promise<void> {
  dispatch(["modal/close", "google/picker"]);
  dispatch([
    "modal/open",
    "spreadsheet-importer",
    { source: "google-sheet", label: name, chartId, load: () => fetchSheets(token, id) },
  ]);
  // Last, because the arguments wait for the hash: the importer is open by then, and stays so if
  // hashing fails.
  dispatch([
    "analytics/track-event",
    "integration/used",
    { source: "google-sheets", step: "fetch", document: await hashId(id) },
  ]);
}
