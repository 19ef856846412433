// @vitest-environment happy-dom
import { ExternalLinkGuard } from "components/frame/root/link-guard";
import { readSub } from "store/subs";
import { find, settle, show, signedIn, startStore } from "tests/support/frame";
import { expect, test } from "vitest";

/** What a click on the link comes to. */
async function follow(link: HTMLElement): Promise<string> {
  let followed = false;
  // Sits on the clicked element, so it runs after the guard's capturing listener on the document
  // and can see whether that one prevented the click. It then prevents the default itself, to keep
  // the test's window from navigating.
  const note = (event: Event) => {
    followed = !event.defaultPrevented;
    event.preventDefault();
  };
  link.addEventListener("click", note, { once: true });
  await settle(() => link.click());
  if (followed) return "followed";
  return document.querySelector(".external-link-address") ? "asked" : "nothing";
}

/**
 * The tests click the bold text, so the guard has to find the link from an element inside it.
 */
const page = (href: string) => (
  <ExternalLinkGuard>
    <a href={href}>
      <b>Timetable</b>
    </a>
  </ExternalLinkGuard>
);

// The second address only begins with the own host, and the third has it as a user name before the
// real host, so both count as foreign.
test.each([
  ["https://elsewhere.example/a", true, "asked"],
  ["https://decks.example.evil.example/", true, "asked"],
  ["https://decks.example@evil.example/", true, "asked"],
  ["https://decks.example/app", true, "followed"],
  ["/app/playbook", true, "followed"],
  ["mailto:anna@elsewhere.example", true, "followed"],
  ["https://elsewhere.example/a", false, "followed"],
  ["javascript:alert(1)", true, "nothing"],
  ["data:text/html,hello", false, "nothing"],
])("%s, signed in: %s, is %s", async (href, isSignedIn, outcome) => {
  startStore(isSignedIn ? signedIn : {}, { base_web_url: "https://decks.example" });
  const { element } = await show(page("#"));
  // Set on the element itself, so that the guard meets the address exactly as written, whatever
  // React does with a "javascript:" address in a prop.
  element.querySelector("a")?.setAttribute("href", href);
  expect(await follow(find("b"))).toBe(outcome);
});

test("the address shows in lower case, and is opened as it was clicked, which answers the question", async () => {
  startStore(signedIn);
  await show(page("https://elsewhere.example/A?Key=B"));
  await follow(find("b"));
  const confirm = find(".modal-footer a");
  expect(find(".external-link-address").textContent).toBe("https://elsewhere.example/a?key=b");
  expect(confirm.getAttribute("href")).toBe("https://elsewhere.example/A?Key=B");
  // The confirming link is foreign too, but it stands in the modal's footer, which the guard
  // exempts; otherwise it would ask again without end.
  expect(await follow(confirm)).toBe("followed");
  expect(readSub("modal/open", "external-link")).toBe(false);
});

test("a guard that has gone guards nothing", async () => {
  startStore(signedIn);
  const { render } = await show(page("#"));
  // Rendering the bare link unmounts the guard, whose effect then takes its listener off the
  // document.
  await render(<a href="https://elsewhere.example">Timetable</a>);
  expect(await follow(find("a"))).toBe("followed");
});
