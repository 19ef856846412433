/*
 * Runs `paste` on small grids with mocked callbacks and checks the rows that reach `onPaste` and
 * `onChange`.
 */
import { paste } from "components/data/grid/editing";
import type { GridProps } from "components/data/grid/types";
import { expect, test, vi } from "vitest";

test("tells how many of the pasted rows found no room", () => {
  const [onChange, onPaste] = [vi.fn(), vi.fn((rows) => rows)];
  const grid = { rows: [["Jan", "3"]], selection: [1, 0, 1, 0], onSelect: () => {}, onChange, onPaste };
  // Pasting begins at row 1, so 9,999 of the 10,000 rows are free and 3 of 10,002 are cut.
  paste(grid as unknown as GridProps, "Feb\t5\n".repeat(10_002));
  expect(onPaste).toHaveBeenCalledWith(expect.anything(), 0, 3);
  expect(onChange.mock.lastCall?.[0]).toHaveLength(10_000);
});

test("keeps the cells of a copied column apart when one begins with a quotation", () => {
  const onChange = vi.fn();
  const grid = { rows: [["Jan", "3"]], selection: [0, 0, 0, 0], onSelect: () => {}, onChange };
  // The second row lies beyond the data, hence its filled-up empty cell.
  paste(grid as unknown as GridProps, '"Faust" by Goethe\nEmma\n');
  expect(onChange).toHaveBeenCalledWith([
    ['"Faust" by Goethe', "3"],
    ["Emma", ""],
  ]);
});
