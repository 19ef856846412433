import { logFailure } from "backend/log";
import type Sqlite from "better-sqlite3";

export type SqlValue = string | number | boolean | Buffer | undefined;

/** One open transaction; features may hang what lasts as long as it on its identity. */
export interface OpenTransaction {
  readonly afterCommit: (() => void)[];
}

/**
 * Columns are named like the keys of the rows. `undefined` is written as NULL and NULL read as `undefined`;
 * booleans are written as 0 and 1, and read as numbers.
 */
export class Database {
  readonly #sqlite: Sqlite.Database;
  readonly #statements = new Map<string, Sqlite.Statement>();
  #open: OpenTransaction | undefined;

  constructor(sqlite: Sqlite.Database) {
    this.#sqlite = sqlite;
  }

  get<Row extends object>(sql: string, ...values: readonly SqlValue[]): Row | undefined {
    const row = this.#statement(sql).get(values.map(toSqlite));
    return row === undefined ? undefined : withoutNulls<Row>(row);
  }

  all<Row extends object>(sql: string, ...values: readonly SqlValue[]): Row[] {
    return this.#statement(sql)
      .all(values.map(toSqlite))
      .map(withoutNulls<Row>);
  }

  /** Gives the number of rows that changed. */
  run(sql: string, ...values: readonly SqlValue[]): number {
    return this.#statement(sql).run(values.map(toSqlite)).changes;
  }

  /** The table's name and the row's keys are the code's own, never a caller's. */
  insert(table: string, row: Readonly<Record<string, SqlValue>>): void {
    const columns = Object.keys(row);
    const places = columns.map(() => "?");
    this.run(`INSERT INTO ${table} (${columns.join(", ")}) VALUES (${places.join(", ")})`, ...Object.values(row));
  }

  /** Several statements, without values. */
  exec(sql: string): void {
    this.#sqlite.exec(sql);
  }

  /** All or nothing. Inside another transaction it is part of that one. Of async work it holds what comes before the first wait. */
  transaction<Result>(work: (transaction: OpenTransaction) => Result): Result {
    if (this.#open) return work(this.#open);
    const transaction = this.#begin();
    try {
      const result = work(transaction);
      this.#commit(transaction);
      return result;
    } catch (error) {
      this.#rollBack();
      throw error;
    }
  }

  /** Holds the transaction across waits, so it is only for times when nothing else uses the database. */
  async exclusively(work: () => Promise<void>): Promise<void> {
    const transaction = this.#begin();
    try {
      await work();
      this.#commit(transaction);
    } catch (error) {
      this.#rollBack();
      throw error;
    }
  }

  /** Never runs when the transaction fails; outside one it runs at once. */
  afterCommit(action: () => void): void {
    if (this.#open) this.#open.afterCommit.push(action);
    else action();
  }

  close(): void {
    this.#sqlite.close();
  }

  #begin(): OpenTransaction {
    this.run("BEGIN IMMEDIATE");
    this.#open = { afterCommit: [] };
    return this.#open;
  }

  #commit(transaction: OpenTransaction): void {
    this.run("COMMIT");
    this.#open = undefined;
    for (const action of transaction.afterCommit) {
      try {
        action();
      } catch (error) {
        logFailure("After a commit", error);
      }
    }
  }

  #rollBack(): void {
    this.#open = undefined;
    // On a full disk SQLite has rolled back by itself.
    if (this.#sqlite.inTransaction) this.run("ROLLBACK");
  }

  #statement(sql: string): Sqlite.Statement {
    const statement = this.#statements.get(sql) ?? this.#sqlite.prepare(sql);
    this.#statements.set(sql, statement);
    return statement;
  }
}

function toSqlite(value: SqlValue): string | number | Buffer | null {
  return typeof value === "boolean" ? Number(value) : (value ?? null);
}

function withoutNulls<Row>(row: unknown): Row {
  const columns = row as Record<string, unknown>;
  for (const column in columns) columns[column] ??= undefined;
  return columns as Row;
}
