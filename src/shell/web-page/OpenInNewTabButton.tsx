/** Renders nothing on phones, where all web pages open within the app. */
export const OpenInNewTabButton = (_: { url: string }) => null;
