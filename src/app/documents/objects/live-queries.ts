/*
 * Derives a list from an object manager's live objects and reports it whenever it changes. The
 * index is built from what the manager holds at the time of subscribing; after that, "change"
 * feeds it the changed objects and "reset" has it filled anew.
 */
import type { KeyspaceObject } from "api/objects";
import { type LiveQueries, liveObjects, liveQueryDefinitions } from "app/documents/objects/core";
import type { ObjectManager } from "app/documents/objects/manager";
import { createIndex } from "lib/collections/object-index";
import { readSub } from "store/subs";

function measured<Result>(mark: string, name: string, run: () => Result): Result {
  if (!readSub("performance/reporting-enabled")) return run();
  const [start, end] = [`${mark}-start`, `${mark}-end`];
  performance.mark(start);
  const result = run();
  performance.mark(end);
  performance.measure(name, start, end);
  // Observers and the profiler have them; in the page's own list they would pile up for as long as it lives.
  for (const done of [start, end]) performance.clearMarks(done);
  performance.clearMeasures(name);
  return result;
}

/** Until the manager closes. */
export function subscribeLiveQuery<Name extends keyof LiveQueries>(
  manager: ObjectManager,
  name: Name,
  onResult: (result: LiveQueries[Name]) => void,
): void {
  const definition = liveQueryDefinitions[manager.keyspace[0]]?.[name];
  if (!definition) throw new Error(`A keyspace of the scope "${manager.keyspace[0]}" has no live query "${name}"`);
  const indexName = `${name} ${manager.keyspace.join(":")}`;
  const index = measured("query-subscribe", `create objects index ${indexName}`, () =>
    createIndex<KeyspaceObject, LiveQueries[Name] | undefined>(
      definition,
      liveObjects(manager.objects(), definition.kind),
    ),
  );
  // The result last reported. `update` compares by reference, so a change that leaves the index's
  // result as it was isn't passed on.
  let told = index.result();
  const tell = () => onResult(told ?? {});

  function update(changed: ReturnType<ObjectManager["objects"]>): void {
    const result = measured("query-update", `update objects index ${indexName}`, () => index.update(changed));
    if (result === told) return;
    told = result;
    tell();
  }

  manager.listen("change", update);
  // The index is emptied first: an update alone would leave in it the objects that the new set no
  // longer has.
  manager.listen("reset", () => {
    index.reset();
    update(manager.objects());
  });
  // Nothing is reported for an empty manager, so the result stays unknown, not empty, until an
  // event changes it.
  if (Object.keys(manager.objects()).length > 0) tell();
}
