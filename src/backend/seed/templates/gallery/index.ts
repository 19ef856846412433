import { awayDays } from "backend/seed/templates/gallery/away-days";
import { brandGuide } from "backend/seed/templates/gallery/brand-guide";
import { firstWeek } from "backend/seed/templates/gallery/first-week";
import { impact } from "backend/seed/templates/gallery/impact";
import { launch } from "backend/seed/templates/gallery/launch";
import { lesson } from "backend/seed/templates/gallery/lesson";
import { minutes } from "backend/seed/templates/gallery/minutes";
import { portfolio } from "backend/seed/templates/gallery/portfolio";
import { quarter } from "backend/seed/templates/gallery/quarter";
import { research } from "backend/seed/templates/gallery/research";
import { roadmap } from "backend/seed/templates/gallery/roadmap";
import { seedRound } from "backend/seed/templates/gallery/seed-round";
import { townHall } from "backend/seed/templates/gallery/town-hall";
import { workshop } from "backend/seed/templates/gallery/workshop";
import type { GalleryTemplate } from "backend/seed/templates/template";

/** In the order in which the gallery shows them. */
export const galleryTemplates: readonly GalleryTemplate[] = [
  seedRound,
  quarter,
  townHall,
  lesson,
  portfolio,
  roadmap,
  research,
  launch,
  firstWeek,
  impact,
  workshop,
  brandGuide,
  minutes,
  awayDays,
];
