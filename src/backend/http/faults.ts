/*
 * Lets tests make chosen paths slow, failing or silent. A POST to the control path replaces the
 * backend's list of faults, and `applyFault` consults that list for calls and socket upgrades,
 * using up limited faults as it goes.
 */
import { setTimeout as sleep } from "node:timers/promises";
import type { Fault } from "api/endpoints";
import { type Backend, perBackend } from "backend/context";
import type { Feature } from "backend/feature";
import { checked, readText } from "backend/http/body";
import { type Route, textReply } from "backend/http/route";
import { malformed, notFound, Refusal } from "backend/refusal";
import { read } from "lib/codec/transit";
import { z } from "zod";

const controlPath = "/test/faults";

const faultList = z.array(
  z.object({
    path: z.string(),
    status: z.int().min(200).max(599).optional(),
    delay: z.number().min(0).optional(),
    drop: z.enum(["request", "answer"]).optional(),
    times: z.int().min(0).optional(),
  }),
);

const faultsOf = perBackend((): { list: z.infer<typeof faultList> } => ({ list: [] }));

/** Delays or refuses a call as the tests have asked; tells what of it is to be dropped. */
export async function applyFault(backend: Backend, path: string): Promise<Fault["drop"]> {
  // Otherwise a fault for "/" would also hit the call that is meant to lift it.
  if (path === controlPath) return undefined;
  const fault = faultsOf(backend).list.find((fault) => fault.times !== 0 && covers(fault.path, path));
  if (!fault) return undefined;
  // Counted before the delay, so that calls arriving meanwhile see it. With `times` 2 it goes to
  // 1, then 0, and the third call passes on to the next fault that covers it.
  if (fault.times !== undefined) fault.times -= 1;
  if (fault.delay) await sleep(fault.delay);
  if (fault.status) throw new Refusal(fault.status, "A test has asked for this failure.");
  return fault.drop;
}

/** A fault holds for its path and for all below it. */
function covers(faultPath: string, path: string): boolean {
  // "/a" covers "/a/b" but not "/ab", thanks to the added slash.
  return path === faultPath || path.startsWith(faultPath.endsWith("/") ? faultPath : `${faultPath}/`);
}

const setFaults: Route = {
  method: "POST",
  path: controlPath,
  async handle(backend, request) {
    if (!backend.options.testFaults) throw notFound("There is nothing at this address.");
    const parse = request.incoming.headers["content-type"]?.includes("transit") ? read : JSON.parse;
    const list = await readText(request)
      .then((text): unknown => parse(text))
      .catch(() => Promise.reject(malformed("The list of faults can't be read.")));
    // Checked before it is stored, so a list that fails leaves the old one in force; an empty one
    // lifts all faults.
    faultsOf(backend).list = checked(faultList, list);
    return textReply("");
  },
};

export const testFaults: Feature = { routes: [setFaults] };
