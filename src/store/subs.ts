import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { logger } from "lib/logging";
import { onAreaArrived } from "store/areas";
import type { Subs } from "store/registry";
import { getState, onStateChange } from "store/state";
import { noteUnhandled } from "store/unhandled";

export type SubId = keyof Subs;
type Sub<Id extends SubId> = Extract<Subs[Id], readonly [args: readonly unknown[], value: unknown]>;
type ValueFor<One, Args> = One extends readonly [args: infer Accepted, value: infer Value]
  ? Args extends Accepted
    ? Value
    : never
  : never;
export type SubArgs<Id extends SubId> = Sub<Id>[0];
/** With arguments: the value for those, where a subscription has several kinds. */
export type SubValue<Id extends SubId, Args = unknown> = [ValueFor<Sub<Id>, Args>] extends [never]
  ? Sub<Id>[1]
  : ValueFor<Sub<Id>, Args>;
export type Read = <Id extends SubId, Args extends SubArgs<Id>>(id: Id, ...args: Args) => SubValue<Id, Args>;

export interface Inputs {
  readonly read: Read;
  /** A part of the state, compared by identity: pick it, and build new values outside. */
  readonly select: <Part>(part: (db: AppState) => Part) => Part;
}

type Compute = (inputs: Inputs, ...args: readonly unknown[]) => unknown;

/** What a computation read. Each form names both fields, as engines read objects of one shape the fastest. */
type Input = { readonly seen: unknown } & (
  | { readonly look: (db: AppState) => unknown; readonly cell: undefined }
  | { readonly cell: Cell; readonly look: undefined }
);

/** One subscription with one list of arguments. */
interface Cell {
  readonly id: string;
  readonly args: readonly unknown[];
  readonly listeners: Set<() => void>;
  /** What the last computation read, in order, with what it saw there. Absent until one has succeeded. */
  inputs: readonly Input[] | undefined;
  value: unknown;
  /** The state for which `value` is known to hold. */
  validFor: AppState | undefined;
  /** The value that the listeners were told of last. */
  told: unknown;
}

const log = logger("store/subs");
const computations = new Map<string, Compute>();
const cells = new Map<string, Cell>();
/** Cells with listeners. */
const watched = new Set<Cell>();
const SWEEP_MS = 5000;
let isSweepDue = false;
/** The one that listeners have heard of last; what only the newest has changed may not have been told. */
let toldState: AppState | undefined;

/** Computed anew only when something that it read has changed; an equal result keeps its identity. */
export function regSub<Id extends SubId>(
  id: Id,
  compute: (inputs: Inputs, ...args: SubArgs<Id>) => SubValue<Id>,
): void {
  computations.set(id, compute as unknown as Compute);
}

export function isRegistered(id: string): id is SubId {
  return computations.has(id);
}

export function registeredSubs(): readonly string[] {
  return [...computations.keys()];
}

/** The present value, outside views. */
export const readSub = ((id: string, ...args: readonly unknown[]) => valueIn(cellFor(id, args))) as Read;

/** Tells each new value; gives the way to stop. */
export function watchSub<Id extends SubId>(
  id: Id,
  args: SubArgs<Id>,
  onChange: (value: SubValue<Id>) => void,
): () => void {
  const source = subSource(id, args);
  return source.subscribe(() => onChange(source.get() as SubValue<Id>));
}

/** A subscription in the form that React's external stores have. */
export function subSource(id: SubId, args: readonly unknown[]) {
  const cell = cellFor(id, args);
  const get = () => valueIn(cell);
  function subscribe(listener: () => void): () => void {
    if (!watched.has(cell)) cell.told = get();
    watched.add(cell);
    cell.listeners.add(listener);
    return () => {
      cell.listeners.delete(listener);
      if (cell.listeners.size === 0) watched.delete(cell);
    };
  }
  return { get, subscribe };
}

/** Equal arguments give equal keys. */
export function subKey(id: string, args: readonly unknown[]): string {
  return args.length === 0 ? id : id + JSON.stringify(args, (_, value) => (value instanceof Set ? [...value] : value));
}

function cellFor(id: string, args: readonly unknown[]): Cell {
  const key = subKey(id, args);
  const cell = cells.get(key) ?? {
    id,
    args,
    listeners: new Set(),
    inputs: undefined,
    value: undefined,
    validFor: undefined,
    told: undefined,
  };
  cells.set(key, cell);
  return cell;
}

/** No function in here may use `db`: those in `inputs` would keep it, and the presentation that was open then. */
function valueIn(cell: Cell): unknown {
  const db = getState();
  if (cell.validFor === db) return cell.value;
  if (!cell.inputs || !isUnchanged(cell.inputs, db)) recompute(cell);
  if (cell.inputs) cell.validFor = db;
  return cell.value;
}

/** A plain loop, since at each move of a drag it runs for all that is drawn. */
function isUnchanged(inputs: readonly Input[], db: AppState): boolean {
  for (const input of inputs) {
    const value = input.cell ? valueIn(input.cell) : input.look(db);
    if (!Object.is(value, input.seen)) return false;
  }
  return true;
}

function recompute(cell: Cell): void {
  const compute = computations.get(cell.id);
  if (!compute) {
    noteUnhandled("subs", cell.id);
    return;
  }
  const inputs: Input[] = [];
  function select<Part>(look: (db: AppState) => Part): Part {
    const seen = look(getState());
    inputs.push({ look, cell: undefined, seen });
    return seen;
  }
  function read(id: string, ...args: readonly unknown[]): unknown {
    const other = cellFor(id, args);
    const seen = valueIn(other);
    inputs.push({ look: undefined, cell: other, seen });
    return seen;
  }
  const value = compute({ select, read: read as Read }, ...cell.args);
  cell.inputs = inputs;
  if (!isEqual(value, cell.value)) cell.value = value;
}

function tellListeners(cell: Cell): void {
  const value = valueIn(cell);
  if (Object.is(value, cell.told)) return;
  cell.told = value;
  for (const listener of [...cell.listeners]) listener();
}

/** Forgets cells that no watched one has read since the last change, and with them the old states that they saw. */
function sweep(): void {
  isSweepDue = false;
  // An area may arrive before there is a state.
  if (!toldState) return;
  const inUse = [toldState, getState()];
  for (const [key, cell] of cells)
    if (!(cell.validFor && inUse.includes(cell.validFor)) && !watched.has(cell)) cells.delete(key);
}

function tellAll(): void {
  for (const cell of watched) {
    try {
      tellListeners(cell);
    } catch (error) {
      log.error(`The subscription "${cell.id}" failed`, error);
    }
  }
  if (isSweepDue) return;
  isSweepDue = true;
  setTimeout(sweep, SWEEP_MS);
}

onStateChange(() => {
  toldState = getState();
  tellAll();
});

// What was computed without the area's subscriptions may come out differently with them.
onAreaArrived(() => {
  for (const cell of [...cells.values(), ...watched]) {
    cell.inputs = undefined;
    cell.validFor = undefined;
  }
  tellAll();
});
