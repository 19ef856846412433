import "app/templates/navigation";

export { loadTemplate, loadTemplateDetails } from "app/templates/loading";
export { createTemplate } from "app/templates/making";
