// Films the sample videos; they are kept in the repository. Run: npx tsx scripts/videos/build.ts
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Decoder, launchBrowser } from "backend/videos/decoder";
import { writeStream } from "backend/videos/packaging";
import { writeStills } from "backend/videos/pictures";
import { isSample, sampleFolder, samples } from "backend/videos/samples";
import { film } from "./film";
import { scenes } from "./scenes";

/**
 * The finished film only passes through this folder: `writeStream` reads it from there, and the
 * folder goes at the end.
 */
const scratch = mkdtempSync(join(tmpdir(), "ostrel-videos-"));
const [browser, decoder] = [await launchBrowser(), new Decoder()];
// `Object.keys` gives plain strings; `isSample` narrows them to the names by which `samples` and
// `scenes` can be read.
for (const name of Object.keys(samples).filter(isSample)) {
  const [file, folder] = [join(scratch, name), sampleFolder(name)];
  const { stills, measures } = samples[name];
  writeFileSync(file, await film(browser, scenes[name], measures));
  // The old folder is removed only after the new film is done, so a scene that fails to film
  // leaves the earlier files in place.
  rmSync(folder, { recursive: true, force: true });
  await writeStream(file, folder);
  await writeStills(decoder, folder, measures, stills);
}
await Promise.all([browser.close(), decoder.close()]);
rmSync(scratch, { recursive: true });
