import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import { createAccount } from "backend/identity/accounts";
import { addVerifiedAddress, createPerson } from "backend/people/people";
import { demoPeople } from "backend/seed/cast";
import { daysAgo } from "backend/seed/time";

export function seedPeople(backend: Backend): void {
  const legalConsentVersion = configOf(backend)["legal-consent-version"];
  for (const { note, ...person } of Object.values(demoPeople)) {
    const createdAt = daysAgo(person.userId === demoPeople.noor.userId ? 0 : 400);
    const { sub } = createAccount(backend, { email: person.email, verifiedAt: createdAt, demoNote: note });
    createPerson(backend, { ...person, sub, legalConsentVersion, createdAt });
  }
  addVerifiedAddress(backend, demoPeople.mara.userId, "mara.lindqvist@nightschool.example");
}
