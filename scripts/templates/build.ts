// Writes the slide layouts and the gallery's annotations; they are kept in the repository. Run: npx tsx scripts/templates/build.ts
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { shippedFiles } from "backend/seed/templates/shipped";

for (const [path, content] of Object.entries(shippedFiles))
  writeFileSync(join(import.meta.dirname, "../..", path), content);
