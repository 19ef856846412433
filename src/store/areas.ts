// Areas are fetched when they are needed. What is asked of one meanwhile waits for it.
import { logger } from "lib/logging";

/** Area id: nothing. `modules/features` fills it. */
export interface Areas {}
export type AreaId = keyof Areas;

export interface Area {
  /** Imports what registers its handlers and views. */
  readonly load: () => Promise<unknown>;
  /** Its events, effects, modals, popovers and alerts, each whole or by its beginning up to a "/". */
  readonly names: readonly string[];
}

const log = logger("store/areas");
const areas = new Map<string, Area>();
const loads = new Map<string, Promise<void>>();
const loaded = new Set<string>();
const arrivalListeners = new Set<() => void>();
const failureListeners = new Set<() => void>();
let waiting: { readonly name: string; readonly resume: () => void }[] = [];

export function declareAreas(table: Readonly<Record<string, Area>>): void {
  for (const [id, area] of Object.entries(table)) areas.set(id, area);
}

const claims = ({ names }: Area, name: string) =>
  names.some((own) => (own.endsWith("/") ? name.startsWith(own) : name === own));

function absentAreasOf(name: string): readonly string[] {
  return [...areas].flatMap(([id, area]) => (!loaded.has(id) && claims(area, name) ? id : []));
}

/** Whether an area that isn't there yet has this name. */
export const isAbsent = (name: string): boolean => absentAreasOf(name).length > 0;

/** Whether it is being fetched for somebody. What is absent may stay so: another area may have brought the same name. */
export const isWaitedFor = (name: string): boolean => waiting.some((one) => one.name === name);
export const isAnythingWaitedFor = (): boolean => waiting.length > 0;

function arrived(id: string): void {
  loaded.add(id);
  const due = waiting.filter(({ name }) => !isAbsent(name));
  waiting = waiting.filter((one) => !due.includes(one));
  for (const listener of [...arrivalListeners]) listener();
  for (const { resume } of due) resume();
}

function loadArea(id: string): Promise<void> {
  const load =
    loads.get(id) ??
    Promise.resolve(areas.get(id)?.load()).then(
      () => arrived(id),
      (error) => {
        loads.delete(id);
        throw error;
      },
    );
  loads.set(id, load);
  return load;
}

/** After a failure the next call tries again. */
export async function loadAreas(ids: readonly AreaId[]): Promise<void> {
  await Promise.all(ids.map(loadArea));
}

export const loadAllAreas = (): Promise<void> => loadAreas([...areas.keys()] as AreaId[]);

function fetchFor(name: string): void {
  Promise.all(absentAreasOf(name).map(loadArea)).catch((error) => {
    log.warn(`What "${name}" needs didn't load`, error);
    for (const listener of [...failureListeners]) listener();
  });
}

/** Fetches the areas that have this name, and calls `resume` once they are there. False when none is absent. */
export function waitForArea(name: string, resume: () => void = () => {}): boolean {
  if (!isAbsent(name)) return false;
  waiting.push({ name, resume });
  fetchFor(name);
  return true;
}

/** Tries again for all that still waits. */
export function retryAreas(): void {
  for (const name of new Set(waiting.map((one) => one.name))) fetchFor(name);
}

function listening(listeners: Set<() => void>) {
  return (listener: () => void): (() => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
}

export const onAreaArrived = listening(arrivalListeners);
/** Only of loads that something waits for by its name; `loadAreas` rejects instead. */
export const onAreaFailed = listening(failureListeners);
export const arrivedAreaCount = (): number => loaded.size;
