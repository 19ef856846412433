export {
  cachedUrl,
  type DisplaySources,
  devicePresets,
  displaySources,
  imageOptions,
  imageUrl,
} from "app/media/images";
export { forgetLocalAsset, isFreshUploadPending, registerLocalAsset } from "app/media/uploads";
export { signedStreamUrl, videoUrl } from "app/media/videos";
