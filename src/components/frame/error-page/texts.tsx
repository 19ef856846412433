/*
 * Turns an error code, and for one code the document's owner, into the headline and description
 * that an error page shows. A table holds the texts for each code, and errorTexts picks from it
 * and may swap the description. The texts are translated when the functions are called, not when
 * the module loads.
 */
import type { ErrorPage, ErrorPageCode } from "app/frame/error-page/core";
import { type TextKey, t } from "app/services/l10n";
import { Tcomp } from "components/services/l10n/views";
import { readLink } from "model/links";
import type { Children } from "views";

export interface ErrorTexts {
  readonly headline: Children;
  readonly description: Children;
}

const texts = (headline: TextKey, description: TextKey): ErrorTexts => ({
  headline: t(headline),
  description: <Tcomp tkey={description} components={{ break: <br /> }} />,
});

/**
 * The Record type makes a new ErrorPageCode fail to compile until it has its entry here.
 */
export function errorScreens(): Readonly<Record<ErrorPageCode, ErrorTexts>> {
  return {
    offline: texts("error-page/offline", "error-page/offline-text"),
    "no-access": texts("error-page/cannot-open", "error-page/no-access-text"),
    "document-deleted": texts("error-page/cannot-open", "error-page/deleted-text"),
    "document-moved": texts("error-page/cannot-open", "error-page/moved-text"),
    "unsupported-schema-version": texts("error-page/cannot-open", "error-page/too-new-text"),
    "access-error": texts("error-page/not-shared", "error-page/ask-sender"),
    "public-document-unavailable": texts("error-page/link-off", "error-page/link-off-text"),
    "sync-bad-request": texts("error-page/refused", "error-page/refused-text"),
    "sync-write-delayed": texts("error-page/delayed", "error-page/delayed-text"),
    "sync-storage-invalid": texts("error-page/damaged", "error-page/damaged-text"),
    "storage-failed": texts("error-page/storage", "error-page/storage-text"),
    "document-access-lost": texts("error-page/document-lost", "error-page/document-lost-text"),
    "keyspace-access-lost": texts("error-page/workspace-lost", "error-page/workspace-lost-text"),
  };
}

export function errorTexts({ code, owner }: ErrorPage): ErrorTexts {
  const screen = errorScreens()[code];
  // The owner matters for "access-error" only. Without one, the description stays
  // "error-page/ask-sender"; with one, it becomes "error-page/ask-owner", while the headline from
  // the table is kept.
  if (code !== "access-error" || !owner) return screen;
  // When readLink returns nothing, the anchor has no href, but the address can still be read.
  const email = (
    <a
      className="error-page-owner-email"
      href={readLink({ email: owner.email })?.href}
      target="_blank"
      rel="noreferrer"
    >
      {owner.email}
    </a>
  );
  return {
    ...screen,
    description: (
      <Tcomp tkey="error-page/ask-owner" params={{ name: owner.name }} components={{ break: <br />, email }} />
    ),
  };
}
