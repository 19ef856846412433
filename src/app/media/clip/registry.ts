import type { AssetId } from "api/ids";
import type { MediaTarget } from "app/editor/operations/media";
import type { ImageUpload, UploadedImage } from "app/media/asset/fx";
import type { ImageInfo } from "app/media/asset/read";
import type { VideoUpload } from "app/media/video/fx";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { ClipEntity, ClipId, EdgeRect, SlideId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** When the video service has it, it stands on the slide; without one on the slide shown now. */
    "video/upload-file": [file: File, target?: MediaTarget & { readonly slideId?: SlideId; readonly frame?: EdgeRect }];
    "upload-indicator/cancel": [id: AssetId];
    /** Of a finished one. */
    "upload-indicator/dismiss": [id: AssetId];

    /** The studio, at the current slide; "clip/studio-notice" where the window can't record. */
    "clip/open-studio": [tracking?: TrackingDetails];
    /** Goes on with takes that an earlier window kept; once somebody is signed in. */
    "clip/resume-takes": [];
    "clip/studio-opened": [tracking: TrackingDetails];
    /** A take runs, or waits to be kept. */
    "clip/set-unkept": [unkept: boolean];
    "take/resume": [id: ClipId];
    "take/retry": [id: ClipId];
    "take/drop": [id: ClipId];
  }

  interface Alerts {
    "take/saved": {};
    "take/slide-gone": {};
    "take/uploading": {};
    "take/failed": { takeId: ClipId };
    "take/not-stored": {};
    "take/no-slides": {};
  }

  interface Popovers {
    "studio/audio": {};
    "studio/video": {};
    "studio/resolution": {};
    "studio/clips": {};
  }

  interface Effects {
    "clip/open-studio": TrackingDetails;
    "clip/find-takes": true;
    "take/resume": ClipId;
    "take/retry": ClipId;
    "take/drop": ClipId;
    "take/mention-uploads": true;
    /** Sends the event once the picture has its address. */
    "asset/upload": ImageUpload & {
      readonly event: (image: Pick<UploadedImage, "assetId" | "url"> & Pick<ImageInfo, "width" | "height">) => AppEvent;
    };
  }

  interface Subs {
    /** Leaving the editor would throw it away. */
    "clip/unkept": [[], boolean];
    "upload-indicator/uploads": [[slideId: SlideId], readonly VideoUpload[]];
    /** A video is ready, and its presentation isn't open. */
    "video-upload/waiting": [[], boolean];
    /** Stored ones that the slide is part of, newest first; buttons show how many. */
    "clip/slide-clips": [[slideId: SlideId], readonly ClipEntity[]];
  }
}
