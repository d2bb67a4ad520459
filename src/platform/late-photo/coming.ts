/** Only on an iPhone can the album close before the chosen photo has arrived. */
export const chooseOnce = <T>(choose: () => Promise<T>): Promise<T | undefined> => choose();
