/** Data stay while a later fetch runs or fails. */
export interface RemoteDataEntry<Value> {
  readonly state: "pending" | "ready" | "error";
  readonly data?: Value;
  readonly error?: unknown;
  readonly updatedAt?: number;
}
