import { files } from '@/platform/files';
import type { MetadataFreeImageUri } from '@/platform/images';
import { settings } from '@/platform/settings';
import { apiClient } from '../api';
import { APP_ID } from '../app';
import { getSessionSignal, rejectIfAborted } from '../events';

/**
 * A file in the file storage. The app reads only the key, and passes the other fields to the
 * backend.
 */
export interface StoredFile {
  key: string;
  [field: string]: unknown;
}

/** The storage can refuse a file without an HTTP error, so callers must check `success`. */
export type UploadResponse =
  { success: true; file: StoredFile } | { success: false; file?: StoredFile };

export type UploadKind = 'IMAGE' | 'MEDIA' | 'OTHER';

export async function getUploadToken(type: UploadKind): Promise<string> {
  const { token } = await apiClient.get<{ token: string }>(
    `${settings.provisionUrl}/qiniu/provision`,
    { type, 'corvel-project-id': APP_ID },
  );
  return token;
}

interface LocalFile {
  uri: string;
  name: string;
  mimeType: string;
}

/** Sends a file to the file storage. `apiClient` omits the user's login from these requests. */
export async function uploadToStorage(file: LocalFile, token: string): Promise<UploadResponse> {
  const signal = getSessionSignal();
  const formFile = files.toFormFile(file.uri, file.name, file.mimeType);
  const form = new FormData();
  form.append('file', await rejectIfAborted(signal, formFile));
  form.append('token', token);
  return apiClient.post<UploadResponse>(settings.storageUploadUrl, form);
}

/**
 * Uploads an image. All formats are sent with the same name and type, because browsers and phones
 * detect the format from the content.
 */
export const uploadImage = async (uri: MetadataFreeImageUri): Promise<UploadResponse> =>
  uploadToStorage(
    { uri, name: 'avatar.jpg', mimeType: 'image/jpeg' },
    await getUploadToken('IMAGE'),
  );

export const uploadAudioFile = async (
  uri: string,
  name: string,
  mimeType: string,
): Promise<UploadResponse> =>
  uploadToStorage({ uri, name, mimeType }, await getUploadToken('MEDIA'));
