import { calls } from "backend/calls";
import { documents } from "backend/documents";
import { exportedSlides } from "backend/exports";
import type { Feature } from "backend/feature";
import { files } from "backend/files";
import { folders } from "backend/folders";
import { fonts } from "backend/fonts";
import { gallery } from "backend/gallery";
import { history } from "backend/history";
import { testFaults } from "backend/http/faults";
import { identity } from "backend/identity";
import { integrations } from "backend/integrations";
import { jobs } from "backend/jobs";
import { keyspaces } from "backend/keyspaces";
import { mail } from "backend/mail";
import { managedLinks } from "backend/managed-links";
import { media } from "backend/media";
import { notifications } from "backend/notifications";
import { objectStore } from "backend/objects/tables";
import { pages } from "backend/pages";
import { people } from "backend/people";
import { pictures } from "backend/pictures";
import { control } from "backend/process/control";
import { realtime } from "backend/realtime";
import { brands } from "backend/services/brands";
import { flags } from "backend/services/flags";
import { hostedVideos } from "backend/services/hosted-videos";
import { releases } from "backend/services/releases";
import { reports } from "backend/services/reports";
import { shareLinks } from "backend/share-links";
import { templates } from "backend/templates";
import { videos } from "backend/videos";
import { visits } from "backend/visits";
import { workspaces } from "backend/workspaces";

/** Migrations run, and happenings are heard, in this order. */
export const features: readonly Feature[] = [
  jobs,
  objectStore,
  identity,
  mail,
  people,
  workspaces,
  documents,
  folders,
  keyspaces,
  shareLinks,
  templates,
  managedLinks,
  visits,
  notifications,
  realtime,
  calls,
  history,
  files,
  // Before the pictures, whose "/app-assets/*" would take the fonts' addresses too.
  exportedSlides,
  pictures,
  videos,
  fonts,
  flags,
  reports,
  releases,
  brands,
  media,
  gallery,
  hostedVideos,
  integrations,
  pages,
  control,
  testFaults,
];
