export * from "app/text/editor/commands/formats";
export * from "app/text/editor/commands/links";
export * from "app/text/editor/commands/lists";
