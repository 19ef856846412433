#!/usr/bin/env node
import { importProgram } from "./setup.js";

// Falls back on the TypeScript source where the build fails.
await importProgram("backend");
