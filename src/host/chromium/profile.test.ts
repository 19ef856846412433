/*
 * Puts a Preferences file into a temporary profile, lets claimProfile claim that profile, and
 * compares the parsed file with an expected object.
 */
import { mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { claimProfile } from "host/chromium/profile";
import { expect, it, onTestFinished } from "vitest";

it("a start forgets that the camera was refused, and no other answer", async () => {
  const folder = await mkdtemp(path.join(tmpdir(), "ostrel-profile-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  const [allowed, refused] = [1, 2].map((setting) => ({ "https://app.ostrel.localhost:443,*": { setting } }));
  const preferences = (camera: unknown) => ({
    translate: { enabled: false },
    profile: {
      content_settings: {
        exceptions: { media_stream_camera: camera, media_stream_mic: allowed, geolocation: refused },
      },
    },
  });
  // claimProfile calls its first profile "browser", and an executable outside /snap/ keeps it
  // directly in the given folder. As the file is there before the claim, the first preferences
  // aren't written over it.
  const file = path.join(folder, "browser", "Default", "Preferences");
  await mkdir(path.dirname(file), { recursive: true });
  await writeFile(file, JSON.stringify(preferences(refused)));

  await claimProfile(folder, "/usr/bin/chromium");
  expect(JSON.parse(await readFile(file, "utf8"))).toEqual(preferences({}));
});
