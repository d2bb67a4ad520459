import { getExtension } from './getExtension';

const AI_READABLE_IMAGE_EXTENSIONS = ['.png', '.jpg', '.jpeg', '.webp', '.heic', '.heif'];
const AI_READABLE_IMAGE_MIME_TYPES = [
  'image/png',
  'image/jpeg',
  'image/webp',
  'image/heic',
  'image/heif',
];

/** Whether the AI can read the format of a picked image. Checks the MIME type and the file name. */
export const canAiReadImage = (asset: { uri: string; mimeType?: string | null }): boolean =>
  AI_READABLE_IMAGE_MIME_TYPES.includes(asset.mimeType?.toLowerCase() ?? '') ||
  AI_READABLE_IMAGE_EXTENSIONS.includes(getExtension(asset.uri.split('?')[0]!).toLowerCase());
