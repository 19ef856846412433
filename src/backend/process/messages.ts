import type { Addresses } from "backend/context";
import type { Config } from "lib/config";

/** What the backend tells the process that forked it, once. */
export type StartMessage =
  | {
      readonly type: "ready";
      readonly addresses: Addresses;
      /** Every configuration key that leads to the backend. */
      readonly config: Partial<Config>;
      /** What the person has to be told. */
      readonly notices: readonly string[];
    }
  | { readonly type: "failed"; readonly message: string };
