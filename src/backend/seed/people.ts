/*
 * Gives each demonstration person an account, a profile and, where one is drawn, a portrait. The
 * account comes first, because the profile needs its `sub`; what changes a profile comes after it
 * has been created.
 */
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import { storeBytes } from "backend/files/storage";
import { createAccount } from "backend/identity/accounts";
import { setObject } from "backend/objects/store";
import { addVerifiedAddress, createPerson, updatePerson } from "backend/people/people";
import { type DemoPerson, demoPeople, seedId } from "backend/seed/cast";
import { portraitSvg, portraits } from "backend/seed/portraits";
import { daysAgo } from "backend/seed/time";
import type { UserId } from "model/types";

export function seedPeople(backend: Backend): void {
  const legalConsentVersion = configOf(backend)["legal-consent-version"];
  for (const key of Object.keys(demoPeople) as DemoPerson[]) {
    const { note, ...person } = demoPeople[key];
    // The one newcomer: noor joins today instead of 400 days ago and skips `passOnboarding`, so
    // the hint "welcome-screen" is not yet dismissed.
    const isNew = key === "noor";
    const createdAt = daysAgo(isNew ? 0 : 400);
    const { sub } = createAccount(backend, { email: person.email, verifiedAt: createdAt, demoNote: note });
    createPerson(backend, { ...person, sub, picture: storePortrait(backend, key), legalConsentVersion, createdAt });
    if (!isNew) passOnboarding(backend, person.userId);
  }
  // Stands after the loop because mara has to exist before a second address can be added.
  addVerifiedAddress(backend, demoPeople.mara.userId, "mara.lindqvist@nightschool.example");
}

function passOnboarding(backend: Backend, userId: UserId): void {
  updatePerson(backend, userId, { marketingOptIn: 0 });
  setObject(backend, ["user-vspace", userId], "preference", "dismissedHints", { value: ["welcome-screen"] });
}

function storePortrait(backend: Backend, key: DemoPerson): string | undefined {
  const portrait = portraits[key];
  const asset = { assetId: seedId("portrait", key), type: "image/svg+xml", filename: `${key}.svg` };
  // Without a portrait this gives undefined and stores nothing.
  return portrait && storeBytes(backend, asset, portraitSvg(portrait));
}
