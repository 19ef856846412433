export * from "lib/css/rules";
export * from "lib/css/values";
