// Player, speaker view and reader.
export {};
