import { cssValue } from "lib/css";
import { embedAddress, isEmbeddableUrl } from "lib/media/embeds";
import { linkText, readLink, toBlockLink } from "model/links";
import { htmlFormats, isBlankHtml, sanitizeRichHtml, sanitizeSvg } from "model/rich-html";
import type { RichTextHtml } from "model/types";
import { describe, expect, it } from "vitest";

const SLIDE = "0b0e7c1e-5d0a-4c53-9f0e-3a1f6f1c2d01";

describe("links", () => {
  it.each([
    [" example.org/a?b=c ", "url", "https://example.org/a?b=c"],
    ["localhost:3000", "url", "https://localhost:3000/"],
    ["HTTP://Example.org", "url", "http://example.org/"],
    ["ann.lee@example.org", "email", "mailto:ann.lee@example.org"],
    ["tel:+4930123", "phone", "tel:+4930123"],
    [`#slide-${SLIDE}`, "slide", `#slide-${SLIDE}`],
  ])("lets %j through, and takes it back from a link field", (typed, kind, href) => {
    expect(readLink(typed)).toMatchObject({ kind, href });
    expect(readLink(linkText(toBlockLink(typed)))).toMatchObject({ kind, href });
  });

  it.each([
    "javascript:alert(1)",
    " JaVa\nScRiPt:alert(1)",
    "\u0001javascript:alert(1)",
    "javascript://example.org/%0Aalert(1)",
    "data:text/html,<script>",
    "file:///etc/passwd",
    "//evil.example",
    "/app/settings",
    '#slide-"><img>',
    "mailto:",
    "",
  ])("leads nowhere for %j", (address) => {
    expect([readLink(address), readLink({ url: address }), toBlockLink(address)]).toEqual([
      undefined,
      undefined,
      undefined,
    ]);
  });
});

describe("style values", () => {
  it.each([
    ["color", "RebeccaPurple", "rgb(102, 51, 153)"],
    ["color", { r: 1, g: 2, b: 3, a: 0.5 }, "rgba(1, 2, 3, 0.5)"],
    ["color", "red;position:fixed", undefined],
    ["background-color", "url(https://evil.example/a.png)", undefined],
    ["font-family", "'Open Sans', serif", '"Open Sans", serif'],
    ["font-family", 'x"}body{display:none', undefined],
    ["font-family", "</style><script>", undefined],
    ["font-size", "1.5em", "1.5em"],
    ["font-size", 1e9, "100em"],
    ["font-size", "calc(100vw)", undefined],
    ["letter-spacing", Number.NaN, undefined],
    ["font-weight", "700", "700"],
    ["text-align", "left;top:0", undefined],
    ["url", 'https://a.example/x?"\\)</style>', 'url("https://a.example/x?%22%5C)%3C/style%3E")'],
    ["url", "javascript:alert(1)", undefined],
    ["url", "//evil.example/a", undefined],
    ["url", "data:text/html,x", undefined],
  ] as const)("%s: %j", (property, value, written) => {
    expect(cssValue(property, value)).toBe(written);
  });
});

describe("rich text", () => {
  const FIXED = 'target="_blank" rel="noopener noreferrer nofollow" ondragstart="event.preventDefault();"';

  it.each([
    ["<h1>Title</h1><script>alert(1)</script><img src=x onerror=alert(1)>", "Title"],
    [
      '<a href="example.org" target="_top" onclick="x()" rel="opener" ondragstart="x()">a</a>',
      `<a href="https://example.org/" ${FIXED}>a</a>`,
    ],
    ['<a href="java&#x09;script:alert(1)">a</a>', `<a ${FIXED}>a</a>`],
    [`<a href="#slide-${SLIDE}">a</a>`, `<a href="#slide-${SLIDE}" ${FIXED}>a</a>`],
    [
      '<span class="modal" style="position:fixed;COLOR: red;background:url(//x)">a</span>',
      '<span style="color:rgb(255, 0, 0)">a</span>',
    ],
    [
      '<ul data-checked="true"><li class="ql-indent-2 app-bar"><p>a',
      '<ul data-checked="true"><li class="ql-indent-2"><p>a</p></li></ul>',
    ],
    ["<p>a &lt;b&gt; & c</p>", "<p>a &lt;b&gt; &amp; c</p>"],
    [`<span style='font-family:"Open Sans"'>a</span>`, '<span style="font-family:&quot;Open Sans&quot;">a</span>'],
  ])("cleans %s, and a second time changes nothing", (html, clean) => {
    expect(sanitizeRichHtml(html)).toBe(clean);
    expect(sanitizeRichHtml(clean)).toBe(clean);
  });

  it("tells blank texts and the formats in a text", () => {
    expect([undefined, "<p></p>", "<p> <br></p>", "<p>a</p>"].map(isBlankHtml)).toEqual([true, true, true, false]);
    const red = '<span style="color:rgb(255,0,0);font-size:1.5em">a</span>';
    expect(htmlFormats(`<ol><li><b>${red}${red}</b></li></ol>` as RichTextHtml)).toEqual({
      list: new Set(["ordered"]),
      fontWeight: new Set([700]),
      fontSize: new Set([1.5]),
      textColor: new Set([{ r: 255, g: 0, b: 0, a: 1 }]),
    });
  });

  it("keeps of a drawing only what draws", () => {
    const hostile =
      '<svg viewBox="0 0 1 1" onload="x()"><script>x()</script><image href="https://evil.example"/><foreignObject><p>a</p></foreignObject>' +
      '<rect style="fill:red;position:fixed" mask="url(https://evil.example#a)" clip-path="url(#own)"/></svg>';
    expect(sanitizeSvg(hostile)).toBe('<svg viewBox="0 0 1 1"><rect clip-path="url(#own)" fill="red"></rect></svg>');
  });
});

it.each([
  [
    "https://youtu.be/abcdefghijk?t=30",
    "https://www.youtube.com/embed/abcdefghijk?enablejsapi=1&start=30&autoplay=0",
    true,
  ],
  [
    "https://www.youtube.com/watch?list=x&v=abcdefghijk",
    "https://www.youtube.com/embed/abcdefghijk?enablejsapi=1&autoplay=0",
    true,
  ],
  ["https://vimeo.com/12345", "https://player.vimeo.com/video/12345?autoplay=0", true],
  [
    "https://youtube.com.evil.example/watch?v=abcdefghijk",
    "https://youtube.com.evil.example/watch?v=abcdefghijk",
    false,
  ],
  ["javascript:alert(1)", undefined, false],
  ["file:///etc/passwd", undefined, false],
  ["data:text/html,x", undefined, false],
  ["https://user:secret@example.org", undefined, false],
])("embeds %s", (url, address, hasPlayer) => {
  expect([embedAddress(url, { autoplay: false }), isEmbeddableUrl(url)]).toEqual([address, hasPlayer]);
});

// A pattern that looks at such a text again from each of its characters would take minutes.
it.each<[string, (text: string) => unknown, string]>([
  ["a size", (digits) => sanitizeRichHtml(`<span style="font-size:${digits}!">a</span>`), "1"],
  ["a drawing's style", (name) => sanitizeSvg(`<svg style="${name}"></svg>`), "a"],
  ["tags that never end", isBlankHtml, "<p "],
])("gets through %s of a million characters", (_, gate, piece) => {
  const start = performance.now();
  gate(piece.repeat(1_000_000 / piece.length));
  expect(performance.now() - start).toBeLessThan(5000);
});
