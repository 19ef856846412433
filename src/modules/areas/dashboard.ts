// Folders, cards and the workspace around them.
export {};
