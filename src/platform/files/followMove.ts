/** The app's documents on an iPhone, in a folder whose name changes with each update of the app. */
const DOCUMENTS = /^file:\/\/.*\/Application\/[^/]+\/Documents\//;

/** The present address of a document that was stored under the one it had then. */
export const followMove = (uri: string, documents: string): string =>
  DOCUMENTS.test(documents) ? uri.replace(DOCUMENTS, () => documents) : uri;
