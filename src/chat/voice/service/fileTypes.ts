import type { PickedDocument } from '@/platform/documents';
import { VOICE_UPLOAD_ALLOWED_MIME_TYPES, VOICE_UPLOAD_EXTENSION_MIME_TYPES } from './uploadLimits';

/** What the device tells of a picked file. */
export type VoiceFile = Pick<PickedDocument, 'uri' | 'size' | 'mimeType'> & { name?: string };

const afterLastDot = (text: string) => text.slice(text.lastIndexOf('.') + 1).toLowerCase();

export const getAssetExtension = ({ name, uri }: VoiceFile): string =>
  afterLastDot(name ?? '') || afterLastDot(uri.split('?')[0] ?? '');

const getTypeByExtension = (file: VoiceFile) =>
  VOICE_UPLOAD_EXTENSION_MIME_TYPES.get(getAssetExtension(file));

/** Whether a voice can be made of the file. */
export const isVoiceUploadAssetSupported = (file: VoiceFile): boolean =>
  VOICE_UPLOAD_ALLOWED_MIME_TYPES.has(file.mimeType?.toLowerCase() ?? '') ||
  getTypeByExtension(file) !== undefined;

const MEDIA_TYPE = /^(audio\/|video\/|application\/(ogg|x-matroska)$)/;

/** The type under which the file is uploaded. */
export function resolveVoiceAssetMimeType(file: VoiceFile): string {
  const declared = file.mimeType?.toLowerCase() ?? '';
  return MEDIA_TYPE.test(declared) ? declared : (getTypeByExtension(file) ?? 'audio/mpeg');
}
