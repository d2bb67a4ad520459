/** Phones have no tabs beside the app. */
export const NewTabButton = (_: { address: string }) => null;
