import type { ObjectId } from "api/ids";
import type { LibraryAsset } from "api/objects";
import type { LibraryUpload } from "app/dashboard/library/core";

type MediaKind = LibraryUpload["mediaKind"];

declare module "store/registry" {
  interface Events {
    /** Their orders count from 1, and are put after those that are there. */
    "library/add-uploads": [uploads: readonly LibraryUpload[]];
    /** Its card goes. */
    "library/drop-upload": [id: ObjectId];
    "library/delete-confirmed": [id: ObjectId];
  }

  interface Effects {
    "library/ask-for-files": { readonly mediaKind: MediaKind; readonly source?: string };
    /** "library/add-uploads" */
    "library/read-files": Events["library/upload-files"][0] & Pick<LibraryUpload, "workspaceId" | "editorId">;
    /** "library/upload-changed" */
    "library/start-upload": LibraryUpload;
    /** Ends it if it still runs, and frees its preview. */
    "library/release-upload": LibraryUpload;
    /** "library/drop-upload" */
    "library/store-asset": { readonly upload: LibraryUpload; readonly asset: LibraryAsset };
  }

  interface Subs {
    /** In any workspace. */
    "library/uploading": [[], boolean];
  }

  interface Modals {
    /** A button that asks for files, where the browser wants a click for that. */
    "library/upload": { readonly mediaKind: MediaKind };
  }
}
