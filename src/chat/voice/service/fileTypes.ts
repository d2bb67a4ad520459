import type { PickedDocument } from '@/platform/documents';
import { VOICE_UPLOAD_ALLOWED_MIME_TYPES, VOICE_UPLOAD_EXTENSION_MIME_TYPES } from './uploadLimits';

/** A file that the user has picked. Some properties may be unknown. */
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

const VOICE_MIME_TYPE_PATTERN = /^(audio\/|video\/|application\/(ogg|x-matroska)$)/;

/**
 * Returns the MIME type for uploading the file. If the device does not know the type, derives it
 * from the file extension. The default is the type of MP3 files.
 */
export function resolveVoiceAssetMimeType(file: VoiceFile): string {
  const declaredType = file.mimeType?.toLowerCase() ?? '';
  return VOICE_MIME_TYPE_PATTERN.test(declaredType)
    ? declaredType
    : (getMimeTypeByExtension(file) ?? 'audio/mpeg');
}
