/** Renders nothing on phones, where all web pages open within the app. */
export const BrowserOnlyOpenInNewTabButton = (_: { url: string }) => null;
