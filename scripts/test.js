// `npm test`: sets up what a fresh machine lacks, then runs every check. `npm run bench` comes here too.

import { checkNode, ensurePackages, ensureTestTools, npmRun, runScript } from "./setup.js";

runScript(async () => {
  checkNode();
  ensurePackages();
  await ensureTestTools();
  const steps =
    process.argv[2] === "bench" ? ["check:bench"] : ["check:types", "check:lint", "check:unit", "check:system"];
  const failed = steps.filter((step) => !npmRun(step));
  if (failed.length > 0) throw new Error(`Failed: ${failed.join(", ")}. The lines above say why.`);
});
