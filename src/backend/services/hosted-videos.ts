// Stands in for JW Player: the sample videos, open to everybody, under their names as media ids.
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { jsonReply, type Reply, type WebRequest } from "backend/http/route";
import { folderReply } from "backend/http/send-file";
import { notFound } from "backend/refusal";
import { isSample, type SampleName, sampleFolder, samples } from "backend/videos/samples";
import { frameTime, videoFiles } from "backend/videos/videos";
import { contentTypeOf } from "lib/system/files/node";

/**
 * Both the metadata route and the file route pass through here, so an id is used as a key of
 * samples or as a folder only after isSample has accepted it. Any other id ends both requests as
 * not found.
 */
function mediaIdOf({ params: { mediaId } }: WebRequest): SampleName {
  if (!isSample(mediaId)) throw notFound("There is no such video.");
  return mediaId;
}

function metadata({ addresses }: Backend, request: WebRequest): Reply {
  const mediaid = mediaIdOf(request);
  const { title, measures } = samples[mediaid];
  // This must keep the shape of the path in fileRoutes below, since the addresses handed out here
  // are the ones the file route has to answer.
  const address = (file: string) => `${addresses.files}/hosted-videos/${mediaid}/${file}`;
  // The preview picture is the still taken at the time that frameTime derives from the video's
  // measures.
  const image = address(videoFiles.still(frameTime(measures)));
  const sources = [videoFiles.playlist, videoFiles.media].map((file) => ({
    file: address(file),
    type: contentTypeOf(file),
  }));
  return jsonReply({ title, playlist: [{ mediaid, title, duration: measures.duration, image, sources }] });
}

export const hostedVideos: Feature = {
  routes: [{ method: "GET", path: "/jwplayer/v2/media/:mediaId", shared: true, handle: metadata }],
  fileRoutes: [
    {
      method: "GET",
      path: "/hosted-videos/:mediaId/*",
      // The backend isn't needed: the folder follows from the checked id alone.
      handle: (_, request) => folderReply(request, sampleFolder(mediaIdOf(request))),
    },
  ],
};
