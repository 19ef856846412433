/*
 * Checks the slides of the open document against the annotations of the template that its title
 * names, with one result per slide in slide order.
 */
import { diagnoseSlide } from "app/templates/diagnostics/core";
import { rules } from "app/templates/diagnostics/rules";
import { annotationsByTemplate, supportedTemplates } from "slide-design/templates/data/annotations";
import { regSub } from "store/subs";

regSub("template-diagnostics/defects", ({ select, read }) => {
  const production = select((db) => db.config["template-production-workspace-id"]);
  // With no production workspace configured, the check runs in every workspace.
  if (production && production !== read("workspace/current-id")) return [];
  const title = read("document/title", read("document/current-id"))?.toLowerCase() ?? "";
  // The first template whose name occurs in the title wins, whatever the case of either.
  const template = [...supportedTemplates.values()].find(({ name }) => title.includes(name.toLowerCase()));
  const table = template && annotationsByTemplate.get(template.id);
  if (!table) return [];
  const slides = read("document/current")?.slides ?? [];
  const checks = rules(slides);
  return slides.map((slide) => diagnoseSlide(slide, checks, table.slides?.[slide.id]));
});
