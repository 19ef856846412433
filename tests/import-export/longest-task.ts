import type { AppWindow } from "tests/support/browser";

/** For how long `work` holds the page at most: ms of the thread's own time, which a busy machine doesn't lengthen. */
export async function longestTask(app: AppWindow, work: () => Promise<unknown>): Promise<number> {
  const browser = app.context.browser();
  await browser?.startTracing(app.page, { categories: ["disabled-by-default-devtools.timeline"] });
  await work();
  const { traceEvents } = JSON.parse(String(await browser?.stopTracing())) as {
    traceEvents: { name: string; pid: number; tid: number; tdur?: number; args: { name?: string } }[];
  };
  const mains = traceEvents.filter(({ args }) => args?.name === "CrRendererMain");
  return traceEvents
    .filter(({ name, pid, tid }) => name === "RunTask" && mains.some((main) => main.pid === pid && main.tid === tid))
    .reduce((most, { tdur = 0 }) => Math.max(most, tdur / 1000), 0);
}
