import { getDocumentAsync } from 'expo-document-picker';

export interface PickedDocument {
  uri: string;
  name: string;
  /** In bytes, if known. */
  size?: number;
  mimeType?: string;
}

/**
 * Lets the user pick a file of the given MIME types, such as "application/json". Resolves to
 * undefined if the user cancels. The returned file is a copy in the app's cache.
 */
export async function pickDocument(
  types: string | string[] = '*/*',
): Promise<PickedDocument | undefined> {
  const { assets } = await getDocumentAsync({ type: types, base64: false });
  const [file] = assets ?? [];
  return file && { uri: file.uri, name: file.name, size: file.size, mimeType: file.mimeType };
}
