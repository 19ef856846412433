// @vitest-environment happy-dom
import { startCollector } from "lib/collector";
import { gate, settle } from "tests/support/sync";
import { expect, it, vi } from "vitest";

it("stores nothing of a person who has left, also when an event's answer comes only then", async () => {
  // Holds the request open, so that the reset below happens while the tracker still waits for its
  // answer.
  const answer = gate<Response>();
  const send = vi.fn(() => answer.promise);
  vi.stubGlobal("fetch", send);
  const queues = () => Object.keys(localStorage).filter((key) => key.includes("Queue"));
  const collector = startCollector({ address: "https://collector.example", postPath: "/events", appId: "app" });
  collector.send(["presentation/opened", "1-0-0", {}], [], "https://app.example");
  await vi.waitFor(() => expect(send).toHaveBeenCalled());
  // Shows that a queue was stored at all; without this the empty list at the end would prove
  // nothing.
  expect(queues()).toHaveLength(1);

  collector.reset();
  localStorage.clear();
  answer.open(new Response());
  await settle();
  expect(queues()).toEqual([]);
});
