// Checked while developing only, and a misfit is no more than a warning. They watch what types can't: that an id is
// a UUID, and what comes into the state from the backend and from other windows.
import type { KeyspaceScope } from "api/objects";
import { schemaForScope } from "api/rules/objects";
import type { HistoryEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { isPlainObject } from "lib/equal";
import { optional, type Schema, schema, uuid } from "lib/schema";
import { transactionType } from "model/specs/transaction";
import { flag, ids, number, text } from "model/specs/values";
import type { Entity } from "model/types";
import type { Events } from "store/registry";
import * as z from "zod/mini";

/**
 * Listed by hand: satisfies refuses a scope that KeyspaceScope lacks, but doesn't notice one that
 * is left out here. Such a scope would be refused as an event's keyspace and pass unchecked in the
 * state's objects, as z.object lets unknown keys by.
 */
const scopes = ["user-vspace", "editor", "workspace", "private-space", "document"] satisfies KeyspaceScope[];
const keyspace = z.tuple([z.enum(scopes), uuid]);

/**
 * The source is made of lower-case words and digits joined by single hyphens or slashes:
 * "title-bar/share" fits, "Title bar" and "title--bar" don't.
 */
const trackingDetails = z.object(
  optional({
    via: z.enum([
      ...(["click", "double-click", "context-menu", "keyboard", "drag-and-drop", "menu", "quick-menu"] as const),
      ...(["input", "list", "stepper"] as const),
    ]),
    source: text.check(z.regex(/^[a-z0-9]+([-/][a-z0-9]+)*$/, "Not the name of a place in the interface")),
  }),
);
/**
 * May be left out altogether, so an undo without arguments fits as well as one with a source.
 */
const details = z.optional(trackingDetails);

/** The top of a space, or a folder. */
const location = z.union([z.enum(["home", "private-space"]), uuid]);
const folderReference = z.object({ keyspace, folderId: z.optional(uuid) });
/**
 * Here the tracking object has to be there, unlike the details of the other events.
 */
const templateRequest = z.object({
  templateId: uuid,
  tracking: trackingDetails,
  ...optional({ origin: z.enum(["gallery", "generator", "new-presentation"]), fromSearch: flag, name: text }),
});

const selection = z.object({ blocks: ids, groups: ids });
/**
 * Used for the event that restores a context and for each entry of a history, so a change here
 * tightens or loosens both. The slides must be a Set; an array of the same ids doesn't fit.
 */
const historyContext = z.object({
  currentSlideId: z.optional(uuid),
  selectedSlideIds: z.set(uuid),
  blockSelection: ids,
  groupSelection: ids,
});
/** Entities are checked when they change: walking a whole document after every event would show. */
const entityMap = z.custom<Readonly<Record<string, Entity>>>(isPlainObject, "Not a map of entities");

/** Some keys are left to the compiler, so these fit more than their type. */
const loosely = <Value>(type: z.core.$ZodType, description: string) => schema(type, description) as Schema<Value>;

/**
 * Args comes from the place where the result is used, not from the items. A tuple that no longer
 * matches its event therefore still compiles, and shows only as a warning at run time.
 */
const args = <Args>(...items: [z.core.$ZodType, ...z.core.$ZodType[]]) => loosely<Args>(z.tuple(items), "event");

/** Of the arguments after the event's id. */
export const eventSchemas: { readonly [Id in keyof Events]?: Schema<Events[Id]> } = {
  "history/undo": args(details),
  "history/redo": args(details),
  "entities/document-changed": args(z.union([uuid, z.undefined()]), entityMap),
  "objects/keyspace-changed": args(keyspace, z.custom(isPlainObject)),
  "editor/go-to-slide": args(uuid),
  "editor/restore-context": args(historyContext),
  "dashboard/create-folder": args(z.optional(location), details),
  "dashboard/create-presentation": args(z.optional(location), details),
  "dashboard/move-document": args(uuid, folderReference, details),
  "dashboard/delete-document": args(uuid, details),
  "document/create-from-template": args(templateRequest),
};

/**
 * The preview is only tested for being a map; its entities aren't walked. As the type is asserted
 * further down, a new activity or press state must be added here by hand.
 */
const editorState = z.object({
  selectedSlideIds: z.set(uuid),
  selection,
  activities: z.record(uuid, z.enum(["idle", "active", "cells", "editing"])),
  press: z.enum(["idle", "touched", "active-and-touched"]),
  preview: entityMap,
  guides: z.array(z.unknown()),
  ...optional({ currentSlideId: uuid, selectionBefore: selection }),
});

/**
 * Only an entry's context is looked into. Of safeParse just the success is used, so a misfit names
 * the entry but not the field within its context.
 */
const stack = z.array(
  z.custom<HistoryEntry>((entry) => isPlainObject(entry) && historyContext.safeParse(entry.context).success),
);

/**
 * Gives a pair of scope and schema for Object.fromEntries. A scope that isn't in the state fits,
 * while one that is there needs a UUID for each key.
 */
const keyspacesOf = (scope: KeyspaceScope) => {
  // Fetched once for each scope as the module loads, not again for each object.
  const objects = schemaForScope(scope);
  const check = z.unknown().check(({ value, issues }) => {
    // The rules explain a misfit in words, and nothing to say means a fit. The words become an
    // issue of zod's, which adds the path, so a warning can tell which object is meant.
    const message = objects.explain(value);
    if (message) issues.push({ code: "custom", message, input: value });
  });
  return [scope, z.optional(z.record(uuid, check))] as const;
};

/**
 * A key of the state without an entry here goes unchecked. Those made with schema are held to
 * their type by the compiler; those made with loosely are not.
 */
export const stateSchemas: { readonly [Key in keyof AppState]?: Schema<AppState[Key]> } = {
  document: loosely(
    z.optional(z.object({ id: uuid, entities: entityMap, seqId: z.optional(number) })),
    "open document",
  ),
  transaction: schema(z.optional(transactionType), "transaction"),
  editors: loosely(z.record(uuid, editorState), "editor state"),
  histories: schema(z.record(uuid, z.object({ undoStack: stack, redoStack: stack })), "history"),
  objects: loosely(z.object(Object.fromEntries(scopes.map(keyspacesOf))), "set of keyspaces"),
};
