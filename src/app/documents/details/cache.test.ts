/*
 * Checks the cache of details against a mocked request: calls at once share an answer, later ones
 * ask for what follows, and a failure loses nothing.
 */
import { fetchNextDetails } from "app/documents/details/cache";
import { request } from "app/services/api-client";
import { expect, test, vi } from "vitest";

vi.mock("app/services/api-client", () => ({ request: vi.fn() }));

test("asks only for what is new, once for calls at the same time, and again after a failure", async () => {
  const page = (...seqIds: number[]) => ({ documentDetails: seqIds.map((seqId) => ({ seqId })) }) as never;
  const asked = vi.mocked(request);
  // Four answers serve five calls, as the first two share one.
  asked
    .mockResolvedValueOnce(page(1, 2))
    .mockResolvedValueOnce(page())
    .mockRejectedValueOnce(new Error("offline"))
    .mockResolvedValueOnce(page(3));
  const next = async () => (await fetchNextDetails("e", "d")).map(({ seqId }) => seqId);

  expect(await Promise.all([next(), next()])).toEqual([
    [1, 2],
    [1, 2],
  ]);
  expect(await next()).toEqual([1, 2]);
  await expect(next()).rejects.toThrow("offline");
  expect(await next()).toEqual([1, 2, 3]);
  // The empty page and the failure both leave 2 as the last seqId, so it is asked for three times.
  expect(asked.mock.calls.map(([{ params }]) => (params as { offset?: number }).offset)).toEqual([undefined, 2, 2, 2]);
});
