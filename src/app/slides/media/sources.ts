export {
  cachedUrl,
  type DisplaySources,
  devicePresets,
  displaySources,
  imageOptions,
  imageUrl,
  wholeUrls,
} from "app/slides/media/images";
export { isFreshUploadPending } from "app/slides/media/uploads";
export { signedStreamUrl, videoUrl, withFreshToken } from "app/slides/media/videos";
