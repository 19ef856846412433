export interface TableSize {
  readonly rows: number;
  readonly columns: number;
}

/** After that column or row; -1: the left or top edge. */
export interface TableBorder {
  readonly axis: "row" | "column";
  readonly index: number;
}

/** Of a drawn table, px of the 1920 px slide. */
export interface TableMeasures {
  readonly borderWidth: number;
  readonly columns: readonly number[];
  readonly rows: readonly number[];
  /** What the content of each row needs. */
  readonly minRows: readonly number[];
  readonly height: number;
}
