// npm start [-- [--web] [--port N] [--user-data-path FOLDER] [--log-path FILE] [ostrel://LINK]]

import { checkNode, ensureBrowser, ensureBuild, ensurePackages, hasDisplay, importSource, runScript } from "./setup.js";

runScript(async () => {
  const args = process.argv.slice(2);
  const portAt = args.indexOf("--port");
  if (portAt >= 0) process.env.OSTREL_PORT = args.splice(portAt, 2)[1];
  const wantsWeb = args.includes("--web");
  const onDesktop = !wantsWeb && hasDisplay();

  checkNode();
  ensurePackages();
  if (onDesktop) await ensureBrowser();
  const { isRunning, startDesktop, startWeb } = await importSource("shell/start.ts");
  // A start that only brings a link must not swap the page's files under the open window.
  if (!(await isRunning(args))) ensureBuild();

  if (!onDesktop && !wantsWeb) console.log("There is no display for a window, so Ostrel starts for the browser only.");
  await (onDesktop ? startDesktop(args) : startWeb(args));
});
