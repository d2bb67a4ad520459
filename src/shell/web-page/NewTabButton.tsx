/** Phones show every page within the app. */
export const NewTabButton = (_: { address: string }) => null;
