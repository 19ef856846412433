/*
 * Joins exports and slide pictures into one feature with their tables, endpoints, routes and jobs.
 * At the start the exports folder is made and jobs left pending are ended, which needs the exports
 * table to exist. Finished files and fonts are listed under the file routes, apart from the page
 * that the printer's browser loads.
 */
import { embeddedFont } from "backend/exports/embedded-fonts";
import { createExport, expireExport, exportedFile, fetchExport, prepareExports } from "backend/exports/export-jobs";
import { exportPage, printerOf } from "backend/exports/printer";
import { dropOldPictures, slidePicture } from "backend/exports/slide-pictures";
import type { Feature } from "backend/feature";

export const exportedSlides: Feature = {
  migrations: [
    {
      name: "exports",
      sql: `
        CREATE TABLE exports (
          jobId TEXT PRIMARY KEY, userId TEXT NOT NULL, documentId TEXT NOT NULL, format TEXT NOT NULL,
          withSkipped INTEGER NOT NULL, status TEXT NOT NULL, failure TEXT
        );
        CREATE TABLE slidePictures (
          documentId TEXT NOT NULL, slideId TEXT NOT NULL, fingerprint TEXT NOT NULL,
          picture BLOB NOT NULL, madeAt INTEGER NOT NULL,
          PRIMARY KEY (documentId, slideId)
        );`,
    },
  ],
  endpoints: [createExport, fetchExport],
  routes: [exportPage, slidePicture],
  fileRoutes: [exportedFile, embeddedFont],
  jobs: [expireExport, dropOldPictures],
  start: prepareExports,
  // Closes the browser, and prints still running or waiting then end with a refusal.
  stop: (backend) => printerOf(backend).stop(),
};
