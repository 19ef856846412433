import type { Database } from "backend/database/connection";
import type { Feature } from "backend/feature";
import type { JobRunner } from "backend/jobs";
import type { Keys } from "backend/keys";

/** Origins, without a slash at the end. People's files have one of their own, so that none can act as the application. */
export interface Addresses {
  readonly app: string;
  readonly files: string;
}

export interface BackendOptions {
  readonly dataDir: string;
  /** The built page. */
  readonly webDir: string;
  /** Origins of the page beside the backend's own: the desktop application's. */
  readonly pageOrigins: readonly string[];
  /** 0: any free one. When it is taken, the next free pair is used. */
  readonly port?: number;
  /** Not given: the one after `port`. */
  readonly filesPort?: number;
  /** Where other machines reach the backend, through a proxy that speaks https. Not given: they can't. */
  readonly publicAddresses?: Addresses;
  /** The one key that the stand-in for ChartMogul takes; it guards invented figures only. */
  readonly chartMogulKey?: string;
  readonly testFaults: boolean;
}

/** What every function of the backend works on. */
export interface Backend {
  readonly options: BackendOptions;
  readonly addresses: Addresses;
  readonly db: Database;
  readonly keys: Keys;
  readonly features: readonly Feature[];
  readonly jobs: JobRunner;
}

/** State that a feature keeps in memory, one for each backend. */
export function perBackend<State>(create: (backend: Backend) => State): (backend: Backend) => State {
  const states = new WeakMap<Backend, State>();
  return (backend) => {
    const state = states.get(backend) ?? create(backend);
    states.set(backend, state);
    return state;
  };
}

export function isPrivate(backend: Backend): boolean {
  return backend.options.publicAddresses === undefined;
}

export function pageOrigins(backend: Backend): readonly string[] {
  return [backend.addresses.app, ...backend.options.pageOrigins];
}
