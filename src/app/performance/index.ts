export * from "app/performance/interactions";
export * from "app/performance/measures";
