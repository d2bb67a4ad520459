/** The documents folder on an iPhone. Its path contains an id that changes with each app update. */
const IPHONE_DOCUMENTS_PATTERN = /^file:\/\/.*\/Application\/[^/]+\/Documents\//;

/**
 * If a stored URI contains an old path of the documents folder, replaces it with the current path.
 * An app update changes this path on iPhones. Returns all other URIs unchanged.
 */
export const replaceDocumentsFolderInFileUri = (
  uri: string,
  currentDocumentsDirectory: string,
): string =>
  IPHONE_DOCUMENTS_PATTERN.test(currentDocumentsDirectory)
    ? uri.replace(IPHONE_DOCUMENTS_PATTERN, () => currentDocumentsDirectory)
    : uri;
