export * from "color/convert";
export * from "color/palettes";
