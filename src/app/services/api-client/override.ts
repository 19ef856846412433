import { entry } from "lib/config";
import { defaultOrigins } from "lib/config/defaults";
import { parseUrl } from "lib/net/url";
import { isText, stored } from "lib/storage/local";
import { dispatch } from "store/events";

const WARNING_ID = "api-override-warning-box";
const override = stored("ostrel/api-override", isText);

/** Development and local stages. */
export function isApiOverrideAllowed(): boolean {
  return entry("release_stage_group") === "dev" || entry("release_stage") === "local-prod";
}

/** The person's token goes there: only the configured backend's own domain over TLS, or the local backend. */
export function isValidApiOverrideUrl(url: string): boolean {
  const domain = parseUrl(entry("document_sync_api_endpoint"))?.hostname;
  const parsed = parseUrl(url);
  if (parsed?.origin !== url) return false;
  return url === defaultOrigins.api || (parsed.protocol === "https:" && `.${parsed.hostname}`.endsWith(`.${domain}`));
}

/** Another backend for this browser; nothing: the configured one. */
export function apiOverride(): string | undefined {
  const url = isApiOverrideAllowed() ? override.current : undefined;
  return url && isValidApiOverrideUrl(url) ? url : undefined;
}

/** Throws when it isn't allowed or valid. Without an address it removes the override and logs out. */
export function setApiOverride(url?: string): void {
  if (!isApiOverrideAllowed()) throw new Error("API overrides only work on development stages and on localhost.");
  if (url !== undefined && !isValidApiOverrideUrl(url)) {
    throw new Error(
      `The URL must be an https address of the API's domain or ${defaultOrigins.api}, without trailing slash.`,
    );
  }
  override.current = url;
  if (url === undefined) dispatch(["auth/logout"]);
}

export function showApiOverrideWarning(): void {
  if (document.getElementById(WARNING_ID)) return;
  const box = Object.assign(document.createElement("button"), {
    id: WARNING_ID,
    textContent: "API override active: click to hide, shift-click to log out",
  });
  box.style.cssText =
    "position: absolute; bottom: 0; left: 0; z-index: 999999; padding: 4px 8px; background: var(--error-fill); color: var(--paper)";
  box.addEventListener("click", ({ shiftKey }) => (shiftKey ? setApiOverride() : box.remove()));
  document.body.append(box);
}

/** At the start: takes up an override from the page's query, and warns of the one in force. */
export function applyApiOverride(query: string): void {
  const wanted = new URLSearchParams(query).get("api_override_url");
  if (wanted && isApiOverrideAllowed() && isValidApiOverrideUrl(wanted)) setApiOverride(wanted);
  const url = apiOverride();
  if (!url) return;
  showApiOverrideWarning();
  const stars = Array(3).fill("************* ******************* **************");
  const text = `You've locally set the API URL to\n${url}\nYou should only be doing that if you know what you're doing.\nTo remove the override, clear your application settings in the Application tab.`;
  console.warn(["ATTENTION", ...stars, text, ...stars].join("\n"));
}
