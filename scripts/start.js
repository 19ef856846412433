// npm start [-- [--web] [--port N] [--user-data-path FOLDER] [--log-path FILE] [ostrel://LINK]]
// With --set-up-only nothing starts: the updater readies a new version so.

import { checkNode, ensureBuild, ensurePackages, hasDisplay, importProgram, runScript } from "./setup.js";

runScript(async () => {
  const args = process.argv.slice(2);
  const portAt = args.indexOf("--port");
  if (portAt >= 0) {
    const [, port] = args.splice(portAt, 2);
    if (!/^\d+$/.test(port)) throw new Error('--port needs a number, as in "npm start -- --port 8090".');
    process.env.OSTREL_PORT = port;
  }
  const wantsWeb = args.includes("--web");
  const onDesktop = !wantsWeb && hasDisplay();

  checkNode();
  ensurePackages();
  if (args.includes("--set-up-only")) return ensureBuild();
  const { installedBrowser, isRunning, startDesktop, startWeb } = await importProgram("shell");
  // It fails with the way out when there is none.
  if (onDesktop) installedBrowser();
  // A start that only brings a link must not swap the page's files under the open window.
  if (!(await isRunning(args))) ensureBuild();

  if (!onDesktop && !wantsWeb) console.log("There is no display for a window, so Ostrel starts for the browser only.");
  await (onDesktop ? startDesktop(args) : startWeb(args));
});
