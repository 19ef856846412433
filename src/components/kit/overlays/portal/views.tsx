export { Portal } from "headless/portal";
