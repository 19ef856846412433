/*
 * Joins the parts of video support into one feature. A file comes by PUT or from the storage of
 * assets and is noted in `videoJobs`; the job turns it into a folder of files and a row in
 * `videos`, which the playback routes then serve.
 */
import type { Feature } from "backend/feature";
import { indexVideos } from "backend/videos/access";
import { decoderOf } from "backend/videos/decoder";
import { playbackRoutes, playbackToken } from "backend/videos/playback";
import { processVideo } from "backend/videos/processing";
import { prepareUploads, takeVideo, uploadEndpoints } from "backend/videos/uploads";

/**
 * A job's `playbackId` is chosen before the video exists, so finding it in `videos` means that the
 * job is done. `documentVideos` loses its rows along with their document.
 */
export const videos: Feature = {
  migrations: [
    {
      name: "videos",
      sql: `
        CREATE TABLE videos (
          playbackId TEXT PRIMARY KEY, assetId TEXT NOT NULL, userId TEXT NOT NULL, duration REAL NOT NULL,
          width INTEGER NOT NULL, height INTEGER NOT NULL, aspectRatio REAL NOT NULL, frameRate REAL NOT NULL
        );
        CREATE TABLE videoJobs (
          jobId TEXT PRIMARY KEY, userId TEXT NOT NULL, uploadId TEXT NOT NULL, source TEXT NOT NULL,
          type TEXT NOT NULL, size INTEGER NOT NULL, playbackId TEXT NOT NULL, createdAt INTEGER NOT NULL,
          arrivedAt INTEGER, attempts INTEGER NOT NULL DEFAULT 0, error TEXT
        );
        CREATE INDEX videoJobsByUpload ON videoJobs (uploadId);
        CREATE TABLE documentVideos (
          playbackId TEXT NOT NULL, documentId TEXT NOT NULL REFERENCES documents ON DELETE CASCADE,
          PRIMARY KEY (playbackId, documentId)
        );`,
    },
  ],
  endpoints: [...uploadEndpoints, playbackToken],
  fileRoutes: [{ method: "PUT", path: "/video-uploads/:jobId", handle: takeVideo }, ...playbackRoutes],
  jobs: [processVideo],
  on: { "transaction-accepted": indexVideos },
  start: prepareUploads,
  // Ends the browser if one is running; otherwise there is nothing to wait for.
  stop: (backend) => decoderOf(backend).close(),
};
