/*
 * Checks the shipped template data itself, so a rebuild that breaks what the code counts on fails
 * here.
 */
import { blockAnnotationIndex, isActivatedTemplate, supportedTemplates } from "slide-design/templates";
import { annotationsByTemplate } from "slide-design/templates/data/annotations";
import { prototemplate } from "slide-design/templates/prototemplate";
import { expect, test } from "vitest";

test("the prototemplate has a slide for each of twenty types, and is the one template that gives no ideas", () => {
  const { slides = {} } = annotationsByTemplate.get(prototemplate.id) ?? {};
  const types = prototemplate.slides.flatMap(({ id }) =>
    [...(slides[id] ?? [])].flatMap((one) => [...(one.slideType ?? [])]),
  );
  // The first number counts all types, the second the different ones: a type used twice among
  // twenty would give [20, 19].
  expect([types.length, new Set(types).size]).toEqual([20, 20]);
  expect([...supportedTemplates.keys()].filter((id) => !isActivatedTemplate(id))).toEqual([prototemplate.id]);
});

test("a block with two roles has both in the index", () => {
  // Sets are compared by content: some block must have exactly these two roles.
  expect([...blockAnnotationIndex.values()]).toContainEqual(new Set(["decorative-block", "group-member"]));
});
