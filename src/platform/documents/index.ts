import { getDocumentAsync } from 'expo-document-picker';

export interface PickedDocument {
  uri: string;
  name: string;
  /** In bytes, where the device tells it. */
  size?: number;
  mimeType?: string;
}

/**
 * Lets the user choose one file of the given types, such as "application/json", or of any type.
 * Nothing means that none was chosen. The file is a copy that the app can read at once.
 */
export async function pickDocument(
  types: string | string[] = '*/*',
): Promise<PickedDocument | undefined> {
  const { assets } = await getDocumentAsync({ type: types, base64: false });
  const [file] = assets ?? [];
  return file && { uri: file.uri, name: file.name, size: file.size, mimeType: file.mimeType };
}
