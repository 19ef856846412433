// @vitest-environment happy-dom
import type { Event } from "@bugsnag/browser";
import { initialState } from "app/db";
import { reportError, setReporter } from "app/services/error-reporting";
import { enrichReport } from "app/services/error-reporting/enrich";
import { initLogging } from "app/services/logging/console";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import { getState, initState, setState } from "store/state";
import { beforeEach, expect, it, vi } from "vitest";

let reports: unknown[];

// Restoring comes before spying, since it would otherwise take the new console spies away again.
// State, logging and reporter are set up afresh, so a reporter or a domain switched by one test
// doesn't reach the next.
beforeEach(() => {
  reports = [];
  vi.restoreAllMocks();
  for (const method of ["info", "error"] as const) vi.spyOn(console, method).mockImplementation(() => {});
  initState(initialState());
  initLogging();
  setReporter((error, data) => reports.push([error.message, data]));
  // Forgets what the setup itself may have printed, as one test below counts the calls of
  // console.info exactly.
  vi.mocked(console.info).mockClear();
});

it("reports errors with the data of all their causes, and leaves their own message alone", () => {
  // The messages join from the outside in, "A", "B", "C", and the data of both errors merge into
  // one object. The error passed in must keep "B", as the report is built on a new one.
  const failure = new AppError("B", { id: 1 }, new AppError("C", { status: 500 }));
  reportError("A", failure);
  reportError("D", { id: 2 });
  reportError("alone");
  expect(reports).toEqual([
    ["A: B: C", { id: 1, status: 500 }],
    ["D", { id: 2 }],
    ["alone", {}],
  ]);
  expect(failure.message).toBe("B");
});

it("still prints an error when reporting it fails", () => {
  // expect.fail throws inside the reporter. The notice about that is printed first, and the entry
  // itself still follows.
  setReporter(() => expect.fail());
  reportError("A");
  expect(vi.mocked(console.error).mock.calls.map(([first]) => first)).toEqual(["Exception in report-error", "%cerror"]);
});

it("doesn't even build the message of a domain that is switched off", () => {
  const message = vi.fn(() => "built");
  const log = logger("test", "analytics");
  log.info(message);
  const { logging } = getState();
  // Only this domain changes, in a copy of the state. The second call must then leave the function
  // uncalled, so one build and one printed line remain.
  setState({ ...getState(), logging: { ...logging, domains: { ...logging.domains, analytics: false } } });
  log.info(message);
  expect(message).toHaveBeenCalledOnce();
  expect(console.info).toHaveBeenCalledExactlyOnceWith("%canalytics", expect.stringContaining("#6fba98"), "built");
});

it("groups a crash report, cuts the middle out of a long stack and takes tokens out of addresses", () => {
  // The stack holds the numbers 1 to 250. The first hundred end at 100 and the last hundred begin
  // at 151, so positions 99 and 100 show the seam. The word "secret" stands once in a query and
  // once in a join path, which covers both kinds of removal.
  const report = {
    setUser() {},
    addMetadata() {},
    device: {},
    request: { url: "https://a.example/app/login?code=secret" },
    _handledState: { severityReason: { type: "unhandledPromiseRejection" } },
    errors: [{ errorClass: "C", errorMessage: "M", stacktrace: Array.from({ length: 250 }, (_, index) => index + 1) }],
    breadcrumbs: [{ metadata: { to: "/app/workspace/join/secret" } }],
  } as unknown as Event;
  enrichReport(report);
  expect(report.groupingHash).toBe("[Unhandled Promise Rejection: C] M");
  expect(report.errors[0]?.stacktrace.slice(99, 101)).toEqual([100, 151]);
  expect(JSON.stringify(report)).not.toContain("secret");
});
