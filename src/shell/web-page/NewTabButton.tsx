/** Does nothing on phones, where every page opens within the app. */
export const NewTabButton = (_: { url: string }) => null;
