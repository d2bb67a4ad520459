/** Only an iPhone's album goes long before the photo is there, which may come from the cloud. */
export const followChoice = <T>(choice: Promise<T>): Promise<T> => choice;

/** The album has gone, and the chosen photo is not there yet. */
export const isPhotoComing = (): boolean => false;
