// What is asked before a template is made, and said after it.
import "modules/areas/templates";
import { registerView } from "components/frame/registered-views/views";
import { TemplateDialogs } from "components/templates/dialogs";

registerView("template-dialogs", TemplateDialogs);
