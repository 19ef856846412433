import type { Host, HostWindow } from "host/types";

/** The process's one state. */
export interface ShellState {
  readonly host: Host;
  appWindow?: HostWindow;
  authWindow?: HostWindow;
  /** The presenter view. */
  auxiliaryWindow?: HostWindow;
  assetsServer?: { readonly port: number; readonly baseUrl: string };
  /** Never back to false. */
  quitting: boolean;
  /** Where a link wanted to go that came before sign-in. */
  originalPath?: string;
}

let host: Host | undefined;

export const state: ShellState = {
  get host() {
    if (!host) throw new Error("The shell has not been started.");
    return host;
  },
  quitting: false,
};

export function setHost(chosen: Host): void {
  host = chosen;
}
