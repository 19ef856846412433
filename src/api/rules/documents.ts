/** Transactions that one push may bring beside its first: everybody waits while they are stored. */
export const MAX_FOLLOWING = 100;
