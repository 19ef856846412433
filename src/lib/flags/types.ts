export interface FlagValue {
  readonly enabled: boolean;
  readonly variant?: { readonly name: string; readonly value?: unknown };
}

export type Layer = Readonly<Record<string, FlagValue | undefined>>;

/** A higher layer's value takes the place of a lower one's: runtime, session, local, remote (`flags`). */
export interface Layers {
  readonly merged: Layer;
  readonly flags: Layer;
  readonly localOverrides: Layer;
  readonly sessionOverrides: Layer;
  readonly runtimeOverrides: Layer;
}

/** An override lasts over restarts, over reloads of the window, or until the page is left. */
export type OverrideKind = "local" | "session" | "runtime";

export interface OverrideResult {
  readonly success: boolean;
  readonly message: string | readonly [text: string, data: Layer];
}

export interface ClientContext {
  readonly appName: string;
  readonly userId?: string;
  readonly properties: Readonly<Record<string, string>>;
}

/** What is used of the flag service's client. */
export interface FlagClient {
  isEnabled(flag: string): boolean;
  getVariant(flag: string): {
    readonly name: string;
    readonly payload?: { readonly type: string; readonly value: string };
  };
  updateContext(context: ClientContext): Promise<void>;
  start(): Promise<void>;
  stop(): void;
  on(event: "initialized" | "error" | "update", listener: (error?: unknown) => void): unknown;
}

export type OnError = (message: string, error?: unknown) => void;
