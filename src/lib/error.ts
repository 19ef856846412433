export interface ErrorData {
  /** What went wrong: "timeout", "queue-full", "offline". */
  readonly reason?: string;
  /** Why a page or document did not open: "no-access", "role-required". */
  readonly code?: string;
  /** The component that failed. */
  readonly source?: string;
  /** HTTP. */
  readonly status?: number;
  /** May go well next time. */
  readonly transient?: boolean;
  /** The person has been told. */
  readonly reported?: boolean;
  readonly [key: string]: unknown;
}

/** An error that says in its data what happened; callers look there, never at the message. */
export class AppError<Data extends ErrorData = ErrorData> extends Error {
  readonly data: Data;

  constructor(message: string, data: Data, cause?: unknown) {
    super(message, cause === undefined ? undefined : { cause });
    this.data = data;
  }
}

/** What an error says of itself; nothing for errors of other kinds. */
export function errorData(error: unknown): ErrorData {
  return error instanceof AppError ? error.data : {};
}

export function errorMessage(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}
