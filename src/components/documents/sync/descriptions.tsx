/*
 * Words the state of syncing for the user as a translated title, an optional explanation and an
 * optional short code. An indicator comes in whole: a good one gets a title alone, a failed one is
 * passed on by its reason to the lookup in a table, and what remains is described as being
 * offline. Nothing is stored between calls.
 */
import type { SyncFailure, SyncIndicator } from "app/documents/sync/core";
import { type TextKey, t } from "app/services/l10n";
import { Link } from "components/kit/controls/link/views";
import { Tcomp } from "components/services/l10n/views";
import { entry } from "lib/config";
import type { Children } from "views";

export interface SyncDescription {
  readonly title: string;
  readonly content?: Children;
  /** For whoever is asked for help. */
  readonly code?: string;
}

/**
 * Partial: a reason without a row falls back to "#99" in `describeFailure`. Rows may share a
 * title, as the three access reasons do, and then the code alone tells them apart.
 */
const FAILURES: { readonly [Reason in SyncFailure]?: readonly [title: TextKey, code: string] } = {
  network: ["sync/offline", "#01"],
  "timed-out": ["sync/failed-slow", "#20"],
  "server-error": ["sync/failed-server", "#21"],
  "invalid-session": ["sync/failed-session", "#30"],
  forbidden: ["sync/failed-access", "#31"],
  "no-access": ["sync/failed-access", "#32"],
  "request-code": ["sync/failed-access", "#33"],
  "too-large": ["sync/failed-size", "#40"],
  "client-error": ["sync/failed-other", "#41"],
};

/**
 * The log-in wording needs both conditions: "invalid-session" with `persistent` false still gives
 * "sync/unkept".
 */
export function describeFailure(reason: string, persistent: boolean): SyncDescription {
  const [title, code] = FAILURES[reason as SyncFailure] ?? ["sync/failed-other", "#99"];
  const kept = reason === "invalid-session" ? "sync/kept-log-in" : "sync/kept";
  return { title: t(title), content: t(persistent ? kept : "sync/unkept"), code };
}

export function describeIndicator(indicator: SyncIndicator, persistent: boolean, offline: boolean): SyncDescription {
  if (indicator.state === "ok") return { title: t("sync/saved") };
  if (indicator.state === "sync-failed") return describeFailure(indicator.reason, persistent);
  const link = (
    <Link href={entry("status_page_uri")} target="_blank">
      {t("sync/status-page")}
    </Link>
  );
  // The code is two flags, not a table entry: offline with the reason "network" gives "#11",
  // offline with another reason "#10".
  return {
    title: t("sync/offline"),
    content: (
      <Tcomp tkey={persistent ? "sync/offline-kept" : "sync/offline-unkept"} components={{ link, break: <br /> }} />
    ),
    code: `#${Number(offline)}${Number(indicator.reason === "network")}`,
  };
}
