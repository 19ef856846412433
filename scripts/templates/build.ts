// Writes the gallery with its annotations, the library's templates and the slide layouts; they are kept in the repository.
// Run: npx tsx scripts/templates/build.ts, and previews.ts when a first slide has changed.
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { shippedFiles } from "backend/seed/templates/shipped";

for (const [path, content] of Object.entries(shippedFiles))
  writeFileSync(join(import.meta.dirname, "../..", path), content);
