/*
 * Invents the audience of one presentation and records it slide by slide. seedVisits decides how
 * many come through which channel, visitMany turns a count into anonymous visitors, and `visit`
 * picks the day, device and slides of one session. These picks come from `chance`, which depends
 * only on its words, so a key must be unique for visits to differ.
 */
import type { ManagedLinkForm } from "api/endpoints";
import { suggestAccessCode } from "api/rules/sharing";
import type { Backend } from "backend/context";
import { getDocument } from "backend/documents/documents";
import { contentOf } from "backend/documents/log";
import { createLink, updateLink } from "backend/managed-links/links";
import { getPerson } from "backend/people/people";
import { type DemoPerson, demoPeople, seedId } from "backend/seed/cast";
import { deckId } from "backend/seed/compose/deck";
import { daysAgo } from "backend/seed/time";
import { type Channel, recordEvent, type ViewerEvent } from "backend/visits/record";
import { SECOND } from "lib/time";
import { shownSlideIds } from "model/entities/read";

/**
 * In days ago, the earlier end first: [88, 0.1] runs from 88 days back to 2.4 hours back.
 */
type Days = readonly [from: number, to: number];
type LinkStory = Omit<ManagedLinkForm, "accessCode"> & { visits: number; days: Days; disabled?: boolean };

const links: readonly LinkStory[] = [
  { name: "Harbour office, final round", accessCodeEnabled: true, visits: 58, days: [88, 0.1] },
  { name: "Night train newsletter", accessCodeEnabled: false, consentCollection: true, visits: 34, days: [52, 1] },
  {
    name: "Winter fair",
    accessCodeEnabled: false,
    advancedTracking: false,
    visits: 12,
    days: [90, 70],
    disabled: true,
  },
];

const viewers: readonly DemoPerson[] = ["tomas", "mira", "jonas", "petra", "leyla", "tomas", "bram", "mira"];

const devices = [
  { device: "desktop", browser: "Chrome" },
  { device: "mobile", browser: "Safari" },
  { device: "desktop", browser: "Firefox" },
  { device: "mobile", browser: "Chrome" },
] as const;

/** From 0 up to 1, and the same at every first start. */
const chance = (...words: readonly (string | number)[]) =>
  Number.parseInt(seedId("visit", ...words.map(String)).slice(0, 6), 16) / 0x1000000;

/** Earlier visitors saw it as it was made. */
const FIRST_CHANGE_DAYS = 9;

/**
 * The power of 1.6 pulls visits towards `to`. With [90, 0.1] and a chance of 0.5, the factor is
 * about 0.33, so the visit falls some 30 days back and not 45.
 */
function visit(
  backend: Backend,
  key: string,
  [from, to]: Days,
  way: Omit<ViewerEvent, "sessionId" | "at" | "device" | "browser">,
) {
  // More of them lately.
  const days = to + (from - to) * chance(key, "day") ** 1.6;
  const latest = getDocument(backend, deckId("season-two"));
  const document = days > FIRST_CHANGE_DAYS ? { ...latest, seqId: 1 } : latest;
  // Slides are listed from the latest content for the early visits too; only the seqId in the
  // event differs.
  const slideIds = shownSlideIds(contentOf(backend, latest).entities, latest.documentId);
  // The first slide is always seen, and each later one is 7 points less likely: index 5 in about
  // 65 of 100 visits. From index 15 on the bar is above 1, so nobody gets there.
  const seen = slideIds.filter((_, index) => chance(key, index) >= index * 0.07);
  const device = devices[Math.floor(chance(key, "device") * devices.length)] ?? devices[0];
  for (const [step, slideId] of seen.entries()) {
    // Only seen slides take time, 20 seconds each. With 15 at most, the last comes 280 seconds in,
    // so even a visit 0.1 days back does not reach into the future.
    const at = daysAgo(days) + step * 20 * SECOND;
    recordEvent(backend, document, { ...way, ...device, sessionId: seedId("session", key), slideId, at });
  }
}

function visitMany(backend: Backend, name: string, channel: Channel, count: number, days: Days, tracked: number): void {
  for (let index = 0; index < count; index++) {
    const key = `${name} ${index}`;
    // Drawn from as many visitors as there are visits, so the same one can come back.
    const visitorId = seedId("visitor", name, String(Math.floor(chance(key, "who") * count)));
    visit(backend, key, days, { channel, visitorId, countsSlides: chance(key, "consent") < tracked });
  }
}

/** Three months of an audience for the public presentation. */
export function seedVisits(backend: Backend): void {
  const document = getDocument(backend, deckId("season-two"));
  for (const { visits, days, disabled = false, ...form } of links) {
    // Created at the far end of its days, so that no visit is older than its link.
    const link = createLink(backend, document, { ...form, accessCode: suggestAccessCode() }, daysAgo(days[0]));
    // The share of visits that count slides: 0 without advanced tracking, 0.7 where consent is
    // asked for, otherwise 1.
    const tracked = Number(link.advancedTracking) * (link.consentCollection ? 0.7 : 1);
    visitMany(backend, link.name, link.linkId, visits, days, tracked);
    updateLink(backend, link, { disabled });
  }
  visitMany(backend, "public", "public", 140, [90, 0.1], 1);
  // Tomas and Mira are listed twice; the index keeps their sessions apart.
  for (const [index, who] of viewers.entries()) {
    const person = getPerson(backend, demoPeople[who].userId);
    // Petra is the one viewer here whom seedWorkspaces does not make a member.
    const channel = who === "petra" ? "others" : "members";
    visit(backend, `${who} ${index}`, [8, 0.1], { channel, person, countsSlides: false });
  }
}
