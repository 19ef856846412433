import { ensureOk, fetchOrLastResponse } from "lib/net/fetch";
import { afterEach, expect, it, vi } from "vitest";

afterEach(() => vi.unstubAllGlobals());

it("turns a refusal into an error with all that a caller needs", async () => {
  const response = new Response("why", { status: 500, statusText: "Broken", headers: { "x-trace": "7" } });
  await expect(ensureOk(response, ({ body }) => ({ code: body }))).rejects.toMatchObject({
    message: "Request error: Broken",
    data: { status: 500, body: "why", code: "why", headers: { "x-trace": "7" } },
  });
});

it.each([
  [[200, "offline"], "answer 0"],
  [[200, 200, 503], "answer 1"],
  [[503], "answer 0"],
  [[200, 404], "answer 1"],
  [[200, 404, "offline"], "offline"],
] as const)("after %j the last response is %j", async (answers, expected) => {
  let kept: Response | undefined;
  const cache = { put: async (_: Request, response: Response) => (kept = response), match: async () => kept?.clone() };
  vi.stubGlobal("caches", { open: async () => cache, delete: async () => (kept = undefined) });
  let last = "";
  for (const [index, status] of answers.entries()) {
    vi.stubGlobal("fetch", async () => {
      if (status === "offline") throw new TypeError(status);
      return new Response(`answer ${index}`, { status });
    });
    last = await fetchOrLastResponse("c", new Request("http://localhost/")).then(
      (response) => response.text(),
      (error) => error.message,
    );
  }
  expect(last).toBe(expected);
});
