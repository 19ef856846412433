import { request } from "app/api-client";
import { pullUserSpace } from "app/page/lifecycle/guards";

/** Stores the version accepted, and resolves when the account's record says so too. */
export async function updateLegalConsentVersion(version: number): Promise<void> {
  await request({ path: "/update-legal-consent-version", params: { version } });
  await pullUserSpace();
}
