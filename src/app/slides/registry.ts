import type { AssetId } from "api/ids";
import type { UploadedVariant } from "app/slides/fonts/core";
import type { PreloadItem } from "app/slides/preload";
import type {
  Color,
  DocumentId,
  EditorId,
  FontFamily,
  FontFamilyName,
  ResolvedSlide,
  SlideId,
  WorkspaceId,
} from "model/types";

declare module "store/registry" {
  /** What the effect was given: who acts, and on whom. */
  interface GuestChange {
    readonly editorId: EditorId;
    readonly guestId: EditorId;
    readonly guestName: string;
  }

  interface Events {
    "fonts/upload-started": [key: string, fileName: string];
    "fonts/upload-processed": [key: string, variant: UploadedVariant];
    "fonts/upload-failed": [key: string, message: string];
    /** Saves the managed files as a family of the workspace; in the editor the text takes it at once. */
    "fonts/confirm-upload": [];

    /** Asked for in the confirmation; runs the effect of that name. */
    "workspace/remove-guest": [guest: { readonly guestId: EditorId; readonly guestName: string }];
    "workspace/guest-removed": [guest: GuestChange];
    "workspace/guest-remove-failed": [guest: GuestChange];
    "workspace/guest-converted": [guest: GuestChange & { readonly memberId: EditorId; readonly alertAction?: string }];
    "workspace/guest-convert-failed": [guest: GuestChange];
    /** Nothing when loading it failed. */
    "workspace/set-current": [workspaceId?: WorkspaceId];
    "workspace/set-brand-details": [brand: { readonly name: string; readonly logo?: string }];
  }

  interface Effects {
    /** Views ask for the stored picture from now on. */
    "image/reload": AssetId;
  }

  interface Subs {
    /** Those that have a number, in order. */
    "slides/numbered-ids": [[], readonly SlideId[]];
    /** What SlideContainer draws: the current slide as "editor/settled-slide" has it, others as stored. */
    "slide/resolved": [[slideId: SlideId], ResolvedSlide | undefined];
    /** The document shown besides the open one. */
    "document/secondary-id": [[], DocumentId | undefined];
    /** A slide of that document. */
    "slide/secondary": [[slideId: SlideId], ResolvedSlide | undefined];
    /** The uploaded families that a slide of one of the two documents needs. */
    "slide/uploaded-fonts": [[slideId: SlideId], readonly FontFamily[]];
    /** Uploaded to the current workspace. */
    "fonts/workspace-families": [[], readonly FontFamily[]];
    /** In the viewer or the player, not in the editor. */
    "document/viewer-mode": [[], boolean];
    /** Offered by colour pickers. */
    "document/colors": [[], { readonly theme: readonly Color[]; readonly custom: readonly Color[] }];
    "fonts/family": [[name: FontFamilyName], FontFamily | undefined];
    "media/slide-preload-items": [[slideId: SlideId], readonly PreloadItem[]];
  }

  interface Popovers {
    [picker: `font-picker/${string}`]: {};
  }

  interface Alerts {
    "fonts/uploaded": { readonly count: number };
    "workspace/guest-removed": { readonly guestName: string; readonly workspaceName: string };
    "workspace/guest-remove-failed": { readonly guestName: string };
    "workspace/guest-converted": {
      readonly guestName: string;
      readonly memberId: EditorId;
      readonly alertAction?: string;
    };
    "workspace/guest-convert-failed": { readonly guestName: string };
  }
}
