// @vitest-environment happy-dom
import { bindShutdown } from "app/services/shutdown";
import { ReadyGate } from "components/frame/page/views";
import { Root } from "components/frame/root/views";
import { Tcomp } from "components/services/l10n/views";
import { AppError } from "lib/error";
import { find, send, show, startStore } from "tests/support/frame";
import { afterEach, expect, test, vi } from "vitest";

// Gives console.error back, so that a test which silences it doesn't hide the errors of the next.
afterEach(() => void vi.restoreAllMocks());

test("a page that throws is reported by its kind, shuts the application down, and leaves a way to reload", async () => {
  // React logs what an error boundary catches, which would fill the output of a passing test.
  vi.spyOn(console, "error").mockImplementation(() => undefined);
  const events = startStore();
  const stopRouter = vi.fn();
  bindShutdown(stopRouter);
  const Broken = () => {
    throw new AppError("No such slide", { kind: "not-found" });
  };
  await show(<Root page={Broken} />);
  // The kind goes before the message, so "No such slide" isn't what is reported.
  expect(events).toContainEqual(["app/report-error", { source: "app-error", message: "not-found" }]);
  expect(stopRouter).toHaveBeenCalledOnce();
  expect(find("button").textContent).toBe("Reload");
});

test("a gate opens when page and application are ready, and only the page closes it again", async () => {
  startStore();
  const gate = (ready: boolean) => <ReadyGate ready={ready} content="page" fallback="waiting" />;
  const { element, render } = await show(gate(true));
  // The page is ready from the start but the application isn't, so the first text is "waiting".
  const seen = [element.textContent];
  // The application becomes ready and the gate opens; it stops being ready and the gate stays
  // open; then the page itself isn't ready and the gate closes.
  for (const step of [
    () => send(["app/set-ready", true]),
    () => send(["app/set-ready", false]),
    () => render(gate(false)),
  ]) {
    await step();
    seen.push(element.textContent);
  }
  expect(seen).toEqual(["waiting", "page", "page", "waiting"]);
});

test("a text whose component is missing keeps its marker, and the rest stands", async () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
  const { element } = await show(<Tcomp tkey="error-page/signed-in-as" components={{ email: <b>anna</b> }} />);
  // Only "email" is given a component, so the marker of "link" stays in the text as it is.
  expect(element.innerHTML).toBe("You are signed in as <b>anna</b>. #[link]");
  expect(error.mock.calls.flat().join(" ")).toContain("Missing child component link");
});
