// @vitest-environment happy-dom
import { classifyError } from "app/services/api-client/errors";
import * as transit from "lib/codec/transit";
import { AppError, type ErrorData } from "lib/error";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";

/**
 * Serves as user, document, editor and job alike; the tests never need to tell them apart.
 */
const id = "00000001-0000-4000-8000-000000000000";
const call = { path: "/fetch-workspaces", params: { userId: id } } as const;

/** A page of its own, whose backend gives these answers in turn, and the last one from then on. A number is a status. */
async function pageWith(answers: readonly (number | object)[], signedIn = true) {
  // Each page gets fresh modules, so refused requests or a stored visitor id don't reach the next
  // test. That is why the app's modules are imported below, after the reset, and not at the top.
  vi.resetModules();
  const sent: { time: number; token?: string; params: Record<string, unknown> }[] = [];
  const start = Date.now();
  vi.stubGlobal("fetch", async (_: string, { headers, body }: { headers: Record<string, string>; body: string }) => {
    // The index stops at the last answer: with two answers, the third request gets the second one
    // again.
    const answer = answers[Math.min(sent.length, answers.length - 1)];
    // Noted before the answer is given, so failed requests count as well. The time is in
    // milliseconds of the fake clock since the page was made.
    sent.push({ time: Date.now() - start, token: headers.Authorization, params: transit.read(body) as {} });
    // A thrown error stands for a request that got no response at all.
    if (answer instanceof Error) throw answer;
    return typeof answer === "number" ? new Response("", { status: answer }) : new Response(transit.write(answer));
  });
  (await import("store/state")).initState((await import("app/db")).initialState());
  (await import("lib/logging")).setAppender(() => undefined);
  await import("app/account/auth/fx");
  (await import("app/account/auth/manager")).init({
    impl: {
      login: async () => undefined,
      logout: async () => undefined,
      subject: async () => undefined,
      isAuthenticated: async () => signedIn,
      // The token's text shows in the sent requests whether a renewal was asked for.
      tokens: async (options) => ({ accessToken: options?.renew ? "renewed" : "first", expiresAt: 0 }),
    },
  });
  return { sent, ...(await import("app/services/api-client")) };
}

async function outcome<Result>(promise: Promise<Result>): Promise<unknown> {
  // The catch is attached before the timers run, so a rejection in between isn't reported as
  // unhandled. The error becomes the result, and tests can compare it like a value.
  const settled = promise.catch((error) => error);
  // Runs the waits between repeats and polls at once, without real time passing.
  await vi.runAllTimersAsync();
  return settled;
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// The same status can end in different kinds: a 400 with a known code is called by that code, and
// 413 has its own kind where 404 is just a client error.
it.each<[ErrorData, string]>([
  [{ status: 403, code: "no-access" }, "forbidden"],
  [{ status: 404 }, "client-error"],
  [{ status: 401 }, "invalid-session"],
  [{ source: "auth-manager" }, "invalid-session"],
  [{ status: 413 }, "too-large"],
  [{ status: 400, code: "request-code" }, "request-code"],
  [{ reason: "timeout" }, "timed-out"],
  [{ status: 503 }, "server-error"],
  [{}, "unknown"],
])("%j is %s", (data, kind) => {
  expect(classifyError(new AppError("", data))).toBe(kind);
});

describe("a request", () => {
  it("is repeated with renewed tokens after a 401", async () => {
    const { request, sent } = await pageWith([401, 401, 401, []]);
    expect(await outcome(request(call))).toEqual([]);
    // The first repeat follows at once with a renewed token; the next wait 500 ms and then 1000
    // ms, which makes 1500.
    expect(sent.map(({ time, token }) => `${time} ${token}`)).toEqual([
      "0 Bearer first",
      "0 Bearer renewed",
      "500 Bearer renewed",
      "1500 Bearer renewed",
    ]);
  });

  it("is refused for good after four", async () => {
    const { request, sent } = await pageWith([401]);
    expect(await outcome(request(call))).toMatchObject({ data: { status: 401 } });
    // The second call is refused without being sent, so the count below stays at the four of the
    // first.
    expect(await outcome(request(call))).toMatchObject({ data: { reason: "requests-ignored" } });
    expect(sent).toHaveLength(4);
  });

  it("that gets no answer, or a 500, harms no later one", async () => {
    // Three answers for three calls: a repeat after the failure or the 500 would use up the next
    // answer and change the results. The 200 has an empty body, which is read as undefined.
    const { request, classifyError } = await pageWith([new TypeError("Failed to fetch"), 500, 200]);
    expect(classifyError(await outcome(request(call)))).toBe("network");
    expect(classifyError(await outcome(request(call)))).toBe("server-error");
    expect(await outcome(request(call))).toBeUndefined();
  });
});

describe("a document", () => {
  it("is shown to one and the same visitor, without a token", async () => {
    const { fetchDocumentSnapshot, sent } = await pageWith([{}], false);
    // The second fetch starts after the first has ended, so it must find the visitor id that the
    // first one stored.
    await outcome(fetchDocumentSnapshot({ documentId: id }).then(() => fetchDocumentSnapshot({ documentId: id })));
    expect(sent[0]).toMatchObject({ token: undefined, params: { visitorId: expect.any(String) } });
    expect(sent[1]).toEqual(sent[0]);
  });
});

describe("an export", () => {
  const settings = { editorId: id, documentId: id, format: "pdf", includeSkippedSlides: false } as const;
  const [job, pending] = [{ jobId: id }, { status: "pending" }];
  // Looks only at exportError and ignores whatever else the error holds.
  const failed = (exportError: string) => expect.objectContaining({ data: expect.objectContaining({ exportError }) });

  // The first answer is for creating the job, the later ones are for asking about it. In the last
  // case "pending" is repeated until the client gives up.
  it.each([
    ["gives the file", [job, pending, { status: "success", result: { url: "file" } }], "file"],
    ["isn't begun", [500], failed("create-failed")],
    ["is lost sight of", [job, new TypeError("Failed to fetch")], failed("poll-failed")],
    ["fails", [job, { status: "error", failure: "fonts" }], failed("export-failed")],
    ["never ends", [job, pending], failed("gave-up")],
  ])("that %s", async (_, answers, expected) => {
    const { createExportJob } = await pageWith(answers);
    expect(await outcome(createExportJob(settings))).toEqual(expected);
  });

  it("stops asking when it is cancelled", async () => {
    const { createExportJob, sent } = await pageWith([job, pending]);
    const cancel = new AbortController();
    setTimeout(() => cancel.abort(), 1500);
    expect(await outcome(createExportJob(settings, cancel.signal))).toMatchObject({ name: "AbortError" });
    // One request creates the job and two ask about it before the abort at 1500 ms; none follows.
    expect(sent).toHaveLength(3);
  });
});
