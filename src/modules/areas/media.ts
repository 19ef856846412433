// Uploading and finding pictures and videos.
export {};
