export * from "lib/rich-html/formats";
export * from "lib/rich-html/sanitize";
export * from "lib/rich-html/svg";
