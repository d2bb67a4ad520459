/** The documents folder on an iPhone. Its path contains an id that changes with each app update. */
const IPHONE_DOCUMENTS = /^file:\/\/.*\/Application\/[^/]+\/Documents\//;

/**
 * Updates the URI of a document that was stored before an app update. Returns all other URIs
 * unchanged.
 */
export const toCurrentDocumentUri = (uri: string, documentsDirectory: string): string =>
  IPHONE_DOCUMENTS.test(documentsDirectory)
    ? uri.replace(IPHONE_DOCUMENTS, () => documentsDirectory)
    : uri;
