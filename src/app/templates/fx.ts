import "app/templates/making";
import "app/templates/navigation";

export { loadTemplateDetails } from "app/templates/loading";
