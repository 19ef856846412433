// The template picker, and a template's details.
import "modules/areas/templates";
import { registerView } from "components/frame/registered-views/views";
import { TemplateDetails } from "components/templates/gallery/views";
import { TemplatePicker } from "components/templates/picker/views";

// The "template-picker/" and "template-details/" names are listed under the templates area,
// imported above; this one adds the two views.
registerView("template-picker", TemplatePicker);
registerView("template-details", TemplateDetails);
