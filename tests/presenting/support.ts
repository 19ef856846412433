/*
 * Shared helpers for the tests of presenting: they build a talk with known texts, name the routes
 * to it, and find, wait for and swipe things on its page. Slide numbers tie them together, as
 * slideId, the texts from makeTalk and the waiting in shows all count from 1.
 */
import { deckId } from "backend/seed/compose";
import type { Route } from "lib/router";
import { deck, entityMap, html, id, textBlock } from "model/entities/fixtures";
import type { DocumentId, Entity, SlideId } from "model/types";
import type { Page } from "playwright-core";
import { demoWorkspaces } from "tests/support/backend";
import { eventually } from "tests/support/browser";
import type { Writer } from "tests/support/documents";

export const { workspaceId } = demoWorkspaces.vesper;
export const phone = { viewport: { width: 390, height: 780 }, hasTouch: true };

/** Public, and drawn in full. */
export const seasonTwo = deckId("season-two");
/** With notes on every slide, and a recording over the second to the fourth. */
export const welcomeAboard = deckId("welcome-aboard");

export const slideId = (number: number): SlideId => id(number * 1000);

export const playerAt = (documentId: DocumentId, slideId?: SlideId): Route =>
  slideId
    ? { name: "player-slide", params: { workspaceId, documentId, slideId } }
    : { name: "player", params: { workspaceId, documentId } };

/** Five slides that say "Stop 1" and so on; the third is skipped, the first has notes. */
export async function makeTalk(writer: Writer): Promise<DocumentId> {
  // The fourth character from the end of a block's id serves as its slide's number, as slide ids
  // step by 1000. One character is enough for up to nine slides.
  const dressed = (entity: Entity): Entity => {
    if (entity.id === slideId(1) && entity.kind === "slide") return { ...entity, notes: html("<p>Breathe first</p>") };
    if (entity.id === slideId(3) && entity.kind === "slide") return { ...entity, visibility: "hidden" };
    return entity.kind === "block" ? textBlock(entity.id, { body: html(`<p>Stop ${entity.id.at(-4)}</p>`) }) : entity;
  };
  const entities = (documentId: DocumentId) => entityMap(...Object.values(deck(5, 1, documentId)).map(dressed));
  return (await writer.createDeck(undefined, { entities })).documentId;
}

/**
 * The whole text has to match, so "Stop 1" doesn't pass for "Stop 10".
 */
export const shows = (page: Page, text: string) =>
  eventually(() => page.getByTestId("current-slide").textContent()).toBe(text);

export const counts = (page: Page, text: string) =>
  eventually(() => page.getByTestId("player-slide-count").textContent()).toBe(text);

/**
 * Without exact, Playwright also takes names that merely contain the words: "Remove" would find
 * "Remove from this slide".
 */
export const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

export async function openSpeakerView(page: Page): Promise<Page> {
  // The wait for the popup starts before the click, or the window could open unheard.
  const [popup] = await Promise.all([page.waitForEvent("popup"), button(page, "speaker view").click()]);
  await popup.locator(".speaker-view").waitFor();
  return popup;
}

/** With a finger, across the middle of the window unless said otherwise; negative: to the left. */
export async function swipe(page: Page, distance: number, top?: number): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const { width, height } = page.viewportSize() ?? phone.viewport;
  // The path is centred: -200 on the phone runs from x = 295 over 195 to 95, at y = 327.6.
  const at = (share: number) => [{ x: width / 2 + distance * (share - 0.5), y: top ?? height * 0.42 }];
  await session.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: at(0) });
  for (const share of [0.5, 1])
    await session.send("Input.dispatchTouchEvent", { type: "touchMove", touchPoints: at(share) });
  await session.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  await session.detach();
}
