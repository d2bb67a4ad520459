/** The documents folder on an iPhone. Its path contains an id that changes with each app update. */
const IPHONE_DOCUMENTS = /^file:\/\/.*\/Application\/[^/]+\/Documents\//;

/**
 * Returns the current address of a document from an address that was stored before an app update.
 * Returns all other addresses as they are.
 */
export const toCurrentDocumentUri = (uri: string, documentsDirectory: string): string =>
  IPHONE_DOCUMENTS.test(documentsDirectory)
    ? uri.replace(IPHONE_DOCUMENTS, () => documentsDirectory)
    : uri;
