/*
 * Gathers the routes of the application, the backend's own pages and the help into one feature.
 */
import type { Feature } from "backend/feature";
import { applicationRoutes } from "backend/pages/application";
import { helpRoutes } from "backend/pages/help";
import { layoutRoutes } from "backend/pages/layout";

export const pages: Feature = { routes: [...applicationRoutes, ...layoutRoutes, ...helpRoutes] };
