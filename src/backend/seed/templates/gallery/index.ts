import { quarter } from "backend/seed/templates/gallery/quarter";
import { seedRound } from "backend/seed/templates/gallery/seed-round";
import type { GalleryTemplate } from "backend/seed/templates/template";

export const galleryTemplates: readonly GalleryTemplate[] = [seedRound, quarter];
