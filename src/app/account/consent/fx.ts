import { pullUserSpace } from "app/frame/page/lifecycle/guards";
import { request } from "app/services/api-client";

/** Stores the version accepted, and resolves when the account's record says so too. */
export async function updateLegalConsentVersion(version: number): Promise<void> {
  await request({ path: "/update-legal-consent-version", params: { version } });
  await pullUserSpace();
}
