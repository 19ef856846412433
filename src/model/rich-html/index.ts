export * from "model/rich-html/formats";
export * from "model/rich-html/sanitize";
export * from "model/rich-html/svg";
