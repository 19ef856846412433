// The page that makes a template from a brand.
import "modules/areas/templates";
import "app/templates/generator/fx";
import { registerRouteViews } from "components/frame/page/route-view";
import { TemplateGeneratorPage } from "components/templates/generator/views";

registerRouteViews({ generate: <TemplateGeneratorPage /> });
