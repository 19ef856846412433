import type { AssetId } from "api/ids";
import type { VideoRecord } from "api/uploads";
import type { MediaTarget } from "app/editor/operations/media";
import type { Found, Question } from "app/media/search/core";
import type { SlideVideo } from "app/media/video/db";
import type { OpenDocument } from "app/state";
import type { BlockId, EdgeRect, ImageBlock, SlideId } from "model/types";

/** A picture with an address that may be stored. */
export interface ReadyImage extends Pick<ImageBlock, "url" | "sourceMeta"> {
  readonly width: number;
  readonly height: number;
  readonly assetId?: AssetId;
}

export interface Placing extends MediaTarget {
  /** Of the new block. */
  readonly id?: BlockId;
  /** The one shown now */
  readonly slideId?: SlideId;
  /** The new block lies around its centre. */
  readonly frame?: EdgeRect;
  /** It had to be stored first. */
  readonly late?: boolean;
}

declare module "store/registry" {
  interface Events {
    /** Files whose types are true. */
    "media/files-read": [files: readonly File[], placing: Placing];
    "media/upload-image": [file: File, placing: Placing];
    /** Into a frame of another shape it comes with its best part in view. */
    "media/place-image": [image: ReadyImage, placing: Placing];
    /** Dropped or given up: the picker closes. */
    "media-drag/end": [];
    /** Without `found` it has failed. */
    "media-search/answered": [question: Question, found?: Found];
    "video-upload/uploaded": [id: AssetId];
    "video-upload/succeeded": [id: AssetId, record: VideoRecord];
    /** Puts the finished videos of the presentation that is open on their slides. */
    "video-upload/place": [];
    /** The same for one, in a presentation that may not be open. */
    "video-upload/place-in": [id: AssetId, document: OpenDocument];
  }

  interface Effects {
    "media/read-files": readonly [files: readonly File[], placing: Placing];
    "media-search/ask": Question;
    "video/upload": Pick<SlideVideo, "id" | "documentId" | "editorId"> & { readonly file: File };
    /** For as long as it takes to put the finished video into it. */
    "video/open-presentation": SlideVideo;
    "video/abort": AssetId;
  }
}
