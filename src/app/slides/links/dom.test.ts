// @vitest-environment happy-dom
import { onSlideLinkClick } from "app/slides/links/dom";
import { id } from "model/entities/fixtures";
import { expect, it, vi } from "vitest";

// The click lands on the span, so the handler must climb to the link. A slide link gives one call
// and one preventDefault, any other link neither.
it.each([
  [`#slide-${id(5)}`, [[id(5)]]],
  ["https://example.org/", []],
])("a click inside a link to %s", (href, followed) => {
  document.body.innerHTML = `<a href="${href}"><span>go</span></a>`;
  const [follow, preventDefault] = [vi.fn(), vi.fn()];
  onSlideLinkClick({ target: document.querySelector("span"), preventDefault }, follow);
  expect(follow.mock.calls).toEqual(followed);
  expect(preventDefault).toHaveBeenCalledTimes(followed.length);
});
