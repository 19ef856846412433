import { appendPath } from "lib/net/url";
import { buildPath, type Route } from "lib/router";
import type { DocumentId, SlideId, WorkspaceId } from "model/types";

/** The editor, at that slide when one is given. */
export function editorRoute(workspaceId: WorkspaceId, documentId: DocumentId, slideId?: SlideId): Route {
  return slideId
    ? { name: "slide", params: { workspaceId, documentId, slideId } }
    : { name: "document", params: { workspaceId, documentId } };
}

export function playerRoute(workspaceId: WorkspaceId, documentId: DocumentId, slideId?: SlideId): Route {
  return slideId
    ? { name: "player-slide", params: { workspaceId, documentId, slideId } }
    : { name: "player", params: { workspaceId, documentId } };
}

export function readerRoute(workspaceId: WorkspaceId, documentId: DocumentId, slideId?: SlideId): Route {
  return slideId
    ? { name: "reader-slide", params: { workspaceId, documentId, slideId } }
    : { name: "reader-document", params: { workspaceId, documentId } };
}

/** For people who may open it. The base is the key "base-platform-url", in links that are sent "base_web_url". */
export function presentationUrl(
  baseUrl: string,
  workspaceId: WorkspaceId,
  documentId: DocumentId,
  slideId?: SlideId,
): string {
  return appendPath(baseUrl, buildPath(editorRoute(workspaceId, documentId, slideId)));
}

export function publicUrl(baseUrl: string, documentId: DocumentId): string {
  return appendPath(baseUrl, buildPath({ name: "public-document", params: { documentId } }));
}

export function embedCode(baseUrl: string, documentId: DocumentId): string {
  const source = appendPath(baseUrl, `/embed/${encodeURIComponent(documentId)}`);
  return `<iframe src="${source}" allow="fullscreen" width="560" height="395" style="border:0;max-width:100%"></iframe>`;
}

/** The name is only for the reader: the slug alone is looked up. */
export function managedLinkUrl(baseUrl: string, link: { readonly name: string; readonly slug: string }): string {
  const words = link.name.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
  return appendPath(baseUrl, `/link/${encodeURIComponent([...words, link.slug].join("-"))}`);
}

/** Without its scheme, and with its letters as letters. */
export function displayUrl(url: string): string {
  return decodeURI(url).replace(/^[a-z][a-z\d+.-]*:\/\//i, "");
}
