/*
 * Checks that the app's page can draw a presentation from data embedded in its HTML. The test
 * writes two slides into the served template, answers `/app` with the result and slows the fonts
 * down. It then reads fonts, text and positions from what is drawn.
 */
import * as transit from "lib/codec/transit";
import { deck, html, id, textBlock } from "model/entities/fixtures";
import { setUpOstrel } from "tests/support/browser";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

it("draws the slides that it holds, asks nobody to sign in, and is ready only when a slow font is there", async () => {
  const text = textBlock(id(1001), {
    body: html("<p>Caf&eacute; car &lt;b&gt; &amp;eacute; &notit;</p>"),
    fontFamily: "Open Sans",
  });
  const data = transit.write({ entities: { ...deck(2, 1), [text.id]: text }, canvasWidth: 1920, slideId: null });
  const app = await ostrel.open({ at: "/help/terms", viewport: { width: 1920, height: 1080 } });
  const template = await (await fetch(`${ostrel.backend.url}/app`)).text();
  // Each `<` is escaped, so that no tag in the data can end the script element early.
  const element = `<script id="preload-data" type="text/plain">${data.replaceAll("<", "\\u003c")}</script>`;
  await app.page.route("**/app", (call) =>
    call.fulfill({ contentType: "text/html", body: template.replace("<!-- PRELOAD DATA -->", element) }),
  );
  await app.page.route("**/fonts/css*", (call) => setTimeout(() => call.continue(), 1000));

  await app.goto("/app");
  // Even an empty list is truthy, so this settles as soon as the page calls itself ready, with the
  // fonts that had loaded by that moment.
  const fontsWhenReady = await app.page.waitForFunction(
    () =>
      window.__ostrel_ready__ &&
      [...document.fonts].filter(({ status }) => status === "loaded").map(({ family }) => family),
  );
  expect(await fontsWhenReady.jsonValue()).toContain("Open Sans");
  // Entities are decoded once only: `&amp;eacute;` shows as `&eacute;`. `&notit;` stays as
  // written, though an HTML parser would read a "¬" out of its start.
  expect(await app.page.locator(".slide").first().innerText()).toBe("Café car <b> &eacute; &notit;");
  const boxes = await Promise.all((await app.page.locator(".slide").all()).map((slide) => slide.boundingBox()));
  expect(boxes).toEqual([0, 1080].map((y) => ({ x: 0, y, width: 1920, height: 1080 })));
  expect([app.address, app.errors]).toEqual(["/app", []]);
});
