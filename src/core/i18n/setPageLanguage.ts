/** Does nothing on phones. Only browsers have a page whose language can be set. */
export function setPageLanguage(_language: string) {}
