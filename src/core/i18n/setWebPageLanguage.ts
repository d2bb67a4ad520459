/** Does nothing on phones. Only browsers have a page whose language can be set. */
export function setWebPageLanguage(_language: string) {}
