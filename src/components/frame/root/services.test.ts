// @vitest-environment happy-dom
import { reportMeasure } from "app/services/performance";
import { reportResource } from "components/frame/root/services";
import { startStore } from "tests/support/frame";
import { expect, test, vi } from "vitest";

// With the spy option the module keeps its real functions and merely records their calls, so the
// test still has to replace the one that would report.
vi.mock("app/services/performance", { spy: true });

test("of what a page has loaded, only its own scripts are reported, each by its file's name", () => {
  startStore({}, { base_web_url: location.origin });
  vi.mocked(reportMeasure).mockImplementation(() => undefined);
  const url = `${location.origin}/assets/index.js?v=2`;
  // The image fails by its type and the widget by its origin, so each condition is tried alone.
  for (const [initiatorType, name] of [
    ["script", url],
    ["img", `${location.origin}/images/logo.png`],
    ["script", "https://elsewhere.example/widget.js"],
  ]) {
    reportResource({ initiatorType, name, duration: 40, transferSize: 900 } as PerformanceResourceTiming);
  }
  // The query stays in the url but not in the name.
  expect(reportMeasure).toHaveBeenCalledExactlyOnceWith({
    name: "measure/resource",
    duration: 40,
    data: { size: 900, url, name: "index.js" },
  });
});
