export {
  cachedUrl,
  type DisplaySources,
  devicePresets,
  displaySources,
  imageOptions,
  imageUrl,
} from "app/media/images";
export { forgetLocalAsset, isFreshUploadPending, registerLocalAsset } from "app/media/uploads";
export { signedStreamUrl, videoUrl, withFreshToken } from "app/media/videos";
