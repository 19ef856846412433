import type { Feature } from "backend/feature";
import { files } from "backend/files";
import { testFaults } from "backend/http/faults";
import { identity } from "backend/identity";
import { jobs } from "backend/jobs";
import { mail } from "backend/mail";
import { objectStore } from "backend/objects/tables";
import { pages } from "backend/pages";
import { people } from "backend/people";
import { control } from "backend/process/control";
import { brands } from "backend/services/brands";
import { flags } from "backend/services/flags";
import { releases } from "backend/services/releases";
import { reports } from "backend/services/reports";
import { workspaces } from "backend/workspaces";

/** Migrations run, and happenings are heard, in this order. */
export const features: readonly Feature[] = [
  jobs,
  objectStore,
  identity,
  mail,
  people,
  workspaces,
  files,
  flags,
  reports,
  releases,
  brands,
  pages,
  control,
  testFaults,
];
