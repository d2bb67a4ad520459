import type { PickedDocument } from '@/platform/documents';
import { VOICE_UPLOAD_ALLOWED_MIME_TYPES, VOICE_UPLOAD_EXTENSION_MIME_TYPES } from './uploadLimits';

/** A picked file with the properties that the device knows. */
export type VoiceFile = Pick<PickedDocument, 'uri' | 'size' | 'mimeType'> & { name?: string };

const getTextAfterLastDot = (text: string) => text.slice(text.lastIndexOf('.') + 1).toLowerCase();

export const getAssetExtension = ({ name, uri }: VoiceFile): string =>
  getTextAfterLastDot(name ?? '') || getTextAfterLastDot(uri.split('?')[0] ?? '');

const getMimeTypeByExtension = (file: VoiceFile) =>
  VOICE_UPLOAD_EXTENSION_MIME_TYPES.get(getAssetExtension(file));

/** Whether the server can clone a voice from the file. */
export const isVoiceUploadAssetSupported = (file: VoiceFile): boolean =>
  VOICE_UPLOAD_ALLOWED_MIME_TYPES.has(file.mimeType?.toLowerCase() ?? '') ||
  getMimeTypeByExtension(file) !== undefined;

const MEDIA_TYPE_PATTERN = /^(audio\/|video\/|application\/(ogg|x-matroska)$)/;

/**
 * Returns the MIME type for uploading the file. If the device does not know it, uses the type of
 * the file's extension, or else that of MP3.
 */
export function resolveVoiceAssetMimeType(file: VoiceFile): string {
  const declaredType = file.mimeType?.toLowerCase() ?? '';
  return MEDIA_TYPE_PATTERN.test(declaredType)
    ? declaredType
    : (getMimeTypeByExtension(file) ?? 'audio/mpeg');
}
