/** Renders nothing on phones, where all web pages open within the app. */
export const NewTabButton = (_: { url: string }) => null;
