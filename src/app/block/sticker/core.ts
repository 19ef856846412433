/**
 * Knows no sticker, and forms an address by joining category and name without a separator.
 */
export const isKnownSticker = (_category: string, _name: string) => false;
export const stickerUrl = (category: string, name: string, _o?: { preview?: boolean }) => category + name;
