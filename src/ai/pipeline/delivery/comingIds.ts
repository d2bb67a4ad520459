/** Messages of roles that are stored and have yet to be shown, each in its turn. */
export const comingIds = new Set<string>();
