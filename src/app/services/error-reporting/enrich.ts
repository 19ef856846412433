/*
 * Fills in a crash report in place, from the app state and the data of the original error. Text in
 * metadata, context and address goes through withoutSecrets, long stacks are shortened, and error
 * classes are rewritten to include the message, which then decides the grouping.
 */
import type { Event } from "@bugsnag/browser";
import { shortenStack, withoutSecrets } from "app/services/error-reporting/core";
import { mapValues, toPlainObject } from "lib/collections";
import { errorData } from "lib/error";
import { getState } from "store/state";

const clean = (value: unknown) => (typeof value === "string" ? withoutSecrets(value) : value);

/** Runs on every crash report before it is sent. */
export function enrichReport(report: Event): void {
  const { session, sources } = getState();
  report.setUser(session.user?.userId ?? "");
  report.device.id = sources.clientId;
  report.addMetadata("data", mapValues(toPlainObject(errorData(report.originalError)), clean));
  report.context &&= withoutSecrets(report.context);
  report.request.url &&= withoutSecrets(report.request.url);

  const { _handledState: handled } = report as { _handledState?: { severityReason?: { type: string } } };
  const prefix = handled?.severityReason?.type === "unhandledPromiseRejection" ? "Unhandled Promise Rejection: " : "";
  for (const error of report.errors) {
    error.errorClass = `[${prefix}${error.errorClass}] ${error.errorMessage}`;
    error.stacktrace = shortenStack(error.stacktrace);
  }
  for (const breadcrumb of report.breadcrumbs) breadcrumb.metadata = mapValues(breadcrumb.metadata ?? {}, clean);
  // Has to come after the loop over the errors: the hash is the rewritten class, such as
  // "[TypeError] x is undefined", so the same class with another message forms another group.
  report.groupingHash = report.errors[0]?.errorClass;
}
