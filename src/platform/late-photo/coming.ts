/** Only an iPhone's album goes long before its photo is there. */
export const chooseOnce = <T>(choose: () => Promise<T>): Promise<T | undefined> => choose();
