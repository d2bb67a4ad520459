/** Only on iPhones can the album close before the picked photo has arrived. */
export const pickOnce = <T>(pick: () => Promise<T>): Promise<T | undefined> => pick();
