/*
 * Keeps the people rows, their verified addresses and the user-info objects made from both.
 * Lookups read the tables directly. Every write here changes a table first and then calls
 * writeUserInfo, which reads the person back and replaces two objects: one for the editor with the
 * profile, one under the user with consent and inbox key. Events go out last, so the tables and
 * objects are already new when a listener hears of them.
 */
import { randomUUID } from "node:crypto";
import type { UserInfo } from "api/objects";
import { colorAt } from "api/rules/workspace";
import type { Backend } from "backend/context";
import { tell } from "backend/happenings";
import { derivedId } from "backend/objects/ids";
import { setObject } from "backend/objects/store";
import { randomToken } from "backend/secrets";
import type { EditorId, UserId } from "model/types";

export interface Person {
  readonly userId: UserId;
  /** Their personal editor. */
  readonly editorId: EditorId;
  /** Gone, like address and picture, once the account is deleted. */
  readonly sub: string;
  readonly email: string;
  /** The address, until the person gives one. */
  readonly name: string;
  readonly picture?: string;
  readonly role?: UserInfo["role"];
  readonly color: string;
  readonly legalConsentVersion: number;
  /**
   * A number, as the column is an INTEGER: 1 is a yes, another number a no, and undefined means
   * that no answer is stored.
   */
  readonly marketingOptIn?: number;
  readonly inboxKey: string;
  readonly createdAt: number;
  readonly deletedAt?: number;
}

/** Deleted ones too. For ids that come from our own tables. */
export function getPerson({ db }: Backend, userId: UserId): Person {
  const person = db.get<Person>("SELECT * FROM people WHERE userId = ?", userId);
  // An id from our own tables has to have a row, so a missing one is an error here, whereas the
  // lookups by sub and by address give undefined.
  if (!person) throw new Error(`There is no person ${userId}.`);
  return person;
}

export function personBySub({ db }: Backend, sub: string): Person | undefined {
  return db.get<Person>("SELECT * FROM people WHERE sub = ? AND deletedAt IS NULL", sub);
}

/** By any of their verified addresses, in lower case. */
export function personByEmail({ db }: Backend, email: string): Person | undefined {
  return db.get<Person>("SELECT people.* FROM addresses JOIN people USING (userId) WHERE addresses.email = ?", email);
}

export function verifiedAddresses({ db }: Backend, userId: UserId): readonly string[] {
  // The table has a text key, so SQLite keeps a rowid beside it; ordering by that lists the
  // addresses in the order they were added.
  const rows = db.all<{ email: string }>("SELECT email FROM addresses WHERE userId = ? ORDER BY rowid", userId);
  return rows.map(({ email }) => email);
}

/** Nothing while the name is only the address. */
export function givenName(person: Person): string | undefined {
  return person.name === person.email ? undefined : person.name;
}

/** For those who may not know the person's address. */
export function displayName(person: Person): string {
  // This comes first because a deleted account has lost its address, so the fallback below would
  // have nothing to cut.
  if (person.deletedAt !== undefined) return "Deleted account";
  return givenName(person) ?? person.email.replace(/@.*/, "");
}

type NewPerson = Pick<Person, "sub" | "email"> & Partial<Person>;

export function createPerson(backend: Backend, fields: NewPerson): Person {
  const { db } = backend;
  // The given fields are spread last and replace the defaults. A key that is present but undefined
  // would replace one too, so leave out what isn't known.
  const person: Person = {
    userId: randomUUID(),
    editorId: randomUUID(),
    name: fields.email,
    color: colorAt(db.get<{ count: number }>("SELECT count(*) AS count FROM people")?.count ?? 0),
    legalConsentVersion: 0,
    inboxKey: randomToken(),
    createdAt: Date.now(),
    ...fields,
  };
  // The person's row has to be there before addVerifiedAddress: addresses refers to it, and
  // writeUserInfo reads it back and throws without it.
  db.insert("people", { ...person });
  db.insert("editors", { editorId: person.editorId, userId: person.userId, createdAt: person.createdAt });
  addVerifiedAddress(backend, person.userId, person.email);
  return person;
}

export function addVerifiedAddress(backend: Backend, userId: UserId, email: string): void {
  backend.db.insert("addresses", { email, userId });
  writeUserInfo(backend, userId);
  tell(backend, "address-verified", { userId, email });
}

type Changes = Partial<Pick<Person, "name" | "picture" | "role" | "email" | "legalConsentVersion" | "marketingOptIn">>;

/** A key that holds `undefined` takes the value away. Every object that shows the person follows. */
export function updatePerson(backend: Backend, userId: UserId, changes: Changes): void {
  const before = getPerson(backend, userId);
  // A key missing from the changes keeps the old value, while one that holds undefined overrides
  // it, and all six columns are then written.
  const { name, picture, role, email, legalConsentVersion, marketingOptIn } = { ...before, ...changes };
  backend.db.run(
    "UPDATE people SET name = ?, picture = ?, role = ?, email = ?, legalConsentVersion = ?, marketingOptIn = ? WHERE userId = ?",
    name,
    picture,
    role,
    email,
    legalConsentVersion,
    marketingOptIn,
    userId,
  );
  writeUserInfo(backend, userId);
  // Role, consent and opt-in don't count here: a change of those alone rewrites the objects
  // without an event.
  if (name !== before.name || picture !== before.picture || email !== before.email) {
    tell(backend, "person-changed", { userId });
  }
}

function writeUserInfo(backend: Backend, userId: UserId): void {
  const { editorId, sub, email, name, picture, role, ...account } = getPerson(backend, userId);
  // Takes the shape { address: { verified: true } }; an address is in the table only once it is
  // verified, so there is no false.
  const emails = Object.fromEntries(verifiedAddresses(backend, userId).map((address) => [address, { verified: true }]));
  const info: UserInfo = { userId, editorId, sub, email, emails, name, picture, role };
  setObject(backend, ["editor", editorId], "user-info", derivedId("user-info", editorId), info);
  setObject(backend, ["user-vspace", userId], "user-info", derivedId("user-info", userId), {
    legalConsentVersion: account.legalConsentVersion,
    inboxKey: account.inboxKey,
    marketingOptIn: account.marketingOptIn === undefined ? undefined : account.marketingOptIn === 1,
  });
}
