import type { TemplateRecord } from "api/objects";
import type { Place, SpaceRoot } from "app/dashboard/core";
import type { UseTemplate } from "app/documents/actions/fx";
import type { WithId } from "app/documents/objects/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { ListedTemplate, LoadedTemplate, TemplateDetailsState, TemplateGroup } from "app/templates/core";
import type { Gallery, KeptTemplate } from "app/templates/db";
import type { SlideDiagnosis } from "app/templates/diagnostics/core";
import type { GeneratorLook, GeneratorState } from "app/templates/generator/core";
import type { PickedSlide, SlidePickerState } from "app/templates/slide-picker/core";
import type { RemoteDataEntry } from "lib/remote-data";
import type { DocumentId, FolderId, LayoutAnnotation, ResolvedSlide, SlideId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** To the template picker, its folder picker set to the place. */
    "templates/new-presentation": [place?: FolderId | SpaceRoot, tracking?: TrackingDetails];
    /** A failed load is tried again, a running or finished one left alone. */
    "templates/load-gallery": [];
    "templates/gallery-answered": [gallery: RemoteDataEntry<Gallery>];
    /** With all its slides. */
    "templates/keep": [kept: KeptTemplate];
    /** Opens the dialog "create-template" for those who may make one. */
    "templates/ask-name": [tracking?: TrackingDetails];
    /** From a name alone: one empty slide. */
    "templates/create-template": [name: string, tracking?: TrackingDetails];
    /** Makes a template of a presentation, which stays as it is. */
    "templates/convert": [
      document: { readonly documentId: DocumentId; readonly name: string },
      tracking?: TrackingDetails,
    ];
    /** While a template, or a presentation from one, is being made; false also when that failed. "document/create-from-template" sends it too. */
    "templates/set-creating": [creating: boolean];
    "templates/publish": [documentId: DocumentId];
    "templates/publishing-ended": [];
    /** Whose slides the layout suggestions take; loads it. */
    "templates/set-current-template": [templateId: DocumentId];

    /** Over the page shown. */
    "template-details/open": [templateId: DocumentId, tracking?: TrackingDetails];
    /** To the page below it. */
    "template-details/close": [];
    /** How loadTemplateDetails gets on. */
    "template-details/changed": [details: TemplateDetailsState];

    "template-picker/show-tab": [tab: "workspace" | "gallery"];
    /** To the page before it. */
    "template-picker/back": [tracking?: TrackingDetails];

    /** Fetches what the picker shows first. */
    "slide-picker/prepare": [];
    "slide-picker/layouts-answered": [layouts: RemoteDataEntry<readonly ResolvedSlide[]>];
    /** Offers slides to add. */
    "slide-picker/open": [tracking?: TrackingDetails];
    "slide-picker/change": [changes: Partial<SlidePickerState>];
    /** Before the slide at the index, else after the current one; style and fonts come along. */
    "slide-picker/insert-slide": [picked: PickedSlide, index?: number, tracking?: TrackingDetails];
    /** One undo step. */
    "slide-picker/add-all-slides": [templateId: DocumentId, tracking?: TrackingDetails];
    /** Marks a slide for the layouts catalogue. */
    "key-layouts/update-slide-layout": [slideId: SlideId, changes: Partial<LayoutAnnotation>];

    /** By the company's domain. */
    "template-generator/search": [domain: string, tracking?: TrackingDetails];
    "template-generator/update": [changes: Partial<GeneratorState>];
    /** Makes the slides anew. "fonts/confirm-upload" sends it too while the page shows. */
    "template-generator/change": [look: Partial<GeneratorLook>];
    "template-generator/upload-logo": [file: File];
    /** Template and a presentation from it. */
    "template-generator/create": [];
  }

  interface Effects {
    "templates/fetch-gallery": true;
    "templates/fetch": DocumentId;
    "templates/measure-gallery": true;
    "templates/use": UseTemplate & { readonly place: Place };
    "templates/create-empty": { readonly name: string; readonly tracking?: TrackingDetails };
    "templates/convert": {
      readonly documentId: DocumentId;
      readonly name: string;
      readonly tracking?: TrackingDetails;
    };
    "templates/publish": DocumentId;
    "slide-picker/fetch-layouts": true;
    "slide-picker/measure": true;
    "template-generator/search": string;
    "template-generator/upload-logo": File;
    "template-generator/create": { readonly name: string; readonly slides: readonly ResolvedSlide[] };
  }

  interface Subs {
    /** The open document is one. */
    "document/template": [[], boolean];
    "templates/gallery": [[], RemoteDataEntry<Gallery>];
    /** Newest first. */
    "templates/workspace": [[], readonly ListedTemplate[]];
    /** Both, as far as they are known. */
    "templates/all": [[], Readonly<Record<DocumentId, ListedTemplate>>];
    /** With all slides once loadTemplate has them. */
    "templates/template": [[templateId: DocumentId], ListedTemplate | undefined];
    /** Sections of the gallery: one category, without a key everything. */
    "templates/categories": [[categoryKey?: string], readonly TemplateGroup[] | undefined];
    /** Of a workspace's template; nothing: a draft. */
    "templates/published": [[documentId: DocumentId], WithId<TemplateRecord> | undefined];
    /** The open template has changed since it was last published. */
    "templates/publishable": [[], boolean];
    /** Chosen for the suggestions, else the one that the open document was made from. */
    "templates/current-template": [[], LoadedTemplate | undefined];
    /** Buttons that make another wait. */
    "templates/creating": [[], boolean];
    "templates/publishing": [[], boolean];

    "template-details/state": [[], TemplateDetailsState | undefined];
    "template-picker/tab": [[], "workspace" | "gallery"];
    "slide-picker/state": [[], SlidePickerState];
    /** In the style of the current slide. */
    "slide-picker/layouts": [[], RemoteDataEntry<readonly ResolvedSlide[]>];
    "template-generator/state": [[], GeneratorState];
    /** Of the open template; empty unless it is annotated. */
    "template-diagnostics/defects": [[], readonly SlideDiagnosis[]];
  }

  interface Modals {
    /** Opened by the route of that name. */
    "template-picker": {};
    /** Opened by the route of that name, and by "library-details" for a template. */
    "template-details": { readonly templateId: DocumentId };
    "create-template": TrackingDetails;
    "convert-template": TrackingDetails & { readonly documentId: DocumentId };
    "template-created": { readonly documentId: DocumentId };
  }

  interface Popovers {
    "slide-picker": {};
    "templates/options": {};
    "templates/teaser-source": {};
  }
}
