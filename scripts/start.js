// npm start [-- [--web] [--user-data-path FOLDER] [--log-path FILE] [ostrel://LINK]]

import { checkNode, ensureBrowser, ensureBuild, ensurePackages, hasDisplay, importSource, runScript } from "./setup.js";

runScript(async () => {
  const args = process.argv.slice(2);
  const wantsWeb = args.includes("--web");
  const onDesktop = !wantsWeb && hasDisplay();

  checkNode();
  ensurePackages();
  if (onDesktop) await ensureBrowser();
  ensureBuild();

  if (!onDesktop && !wantsWeb) console.log("There is no display for a window, so Ostrel starts for the browser only.");
  const { startDesktop, startWeb } = await importSource("shell/start.ts");
  await (onDesktop ? startDesktop(args) : startWeb(args));
});
