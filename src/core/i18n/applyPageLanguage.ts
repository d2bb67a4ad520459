/** Only a browser has a page around the app. */
export function applyPageLanguage(_language: string) {}
