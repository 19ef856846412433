/*
 * Checks that ensureOk rejects a status of 500 and that what its callback derives from the body
 * joins the error's data.
 */
import { ensureOk } from "lib/net/fetch";
import { expect, it } from "vitest";

it("turns a refusal into an error with all that a caller needs", async () => {
  const response = new Response("why", { status: 500, statusText: "Broken", headers: { "x-trace": "7" } });
  await expect(ensureOk(response, ({ body }) => ({ code: body }))).rejects.toMatchObject({
    message: "Request error: Broken",
    data: { status: 500, body: "why", code: "why", headers: { "x-trace": "7" } },
  });
});
