/*
 * Leads an update from offer to installation. check keeps a newer release in `offered`, download
 * fetches and installs that one, and quitAndInstall starts the newest version that lies on disk,
 * so it also finds one downloaded in an earlier run. News of each step goes out through the
 * emitter.
 */
import type { HostOptions, HostUpdater, UpdateOptions, UpdaterEvents } from "host/types";
import { checkSignature, fetchLatestRelease, fetchPackage, type Release } from "host/updater/feed";
import { installVersion, newerInstalledStart, removeVersionsBefore, startInstalled } from "host/updater/installed";
import { createEmitter } from "lib/async/emitter";
import { isNewerVersion } from "lib/version";

export type UpdaterOptions = UpdateOptions & Pick<HostOptions, "userDataPath"> & { quit(): void };

export function createUpdater({
  version,
  feedUrl,
  channel,
  publicKeyFile,
  userDataPath,
  quit,
}: UpdaterOptions): HostUpdater {
  const events = createEmitter<UpdaterEvents>();
  let offered: Release | undefined;

  async function check(): Promise<void> {
    events.trigger("checking-for-update");
    const latest = await fetchLatestRelease(feedUrl(), channel);
    // A release that isn't newer also withdraws an earlier offer.
    offered = isNewerVersion(latest.version, version) ? latest : undefined;
    if (offered) events.trigger("update-available", { version: offered.version });
    else events.trigger("update-not-available", { version });
  }

  async function download(): Promise<void> {
    // Held here, since a check during the download may replace `offered`.
    const release = offered;
    if (!release) throw new Error("No update is on offer.");
    let told: number | undefined;
    const archive = await fetchPackage(release, (percent) => {
      // Many chunks can fall within one percent; listeners hear of it once.
      if (percent !== told) events.trigger("download-progress", { percent });
      told = percent;
    });
    // Without a key the archive is dropped here: the event below still comes, but quitAndInstall
    // refuses.
    if (publicKeyFile) {
      await checkSignature(release, publicKeyFile);
      await removeVersionsBefore(userDataPath, version);
      await installVersion(userDataPath, release.version, archive);
    }
    events.trigger("update-downloaded", { version: release.version });
  }

  function quitAndInstall(): void {
    if (!publicKeyFile) {
      throw new Error("Updates are installed only when OSTREL_UPDATE_KEY names the publisher's public key.");
    }
    const script = newerInstalledStart(userDataPath, version);
    if (!script) throw new Error("No update has been downloaded.");
    // Waits for the exit, so that the new version doesn't start beside one that is still closing.
    process.once("exit", () => startInstalled(script, ["--user-data-path", userDataPath]));
    quit();
  }

  // A failure reaches the "error" listeners and still rejects for the caller.
  const telling = (step: () => Promise<void>) => () =>
    step().catch((error: Error) => {
      events.trigger("error", error);
      throw error;
    });

  return { on: events.listen, check: telling(check), download: telling(download), quitAndInstall };
}
