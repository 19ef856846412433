import "components/kit/theme/styles.css";
// The shell's own pages have no script, and link this page's style sheet.
import "components/frame/desktop-pages/styles.css";
import { init } from "modules/app";

window.ostrel = { app: { init } };
window.ostrel.app.init();
