import { getExtension } from './getExtension';

const SUPPORTED_EXTENSIONS = ['.png', '.jpg', '.jpeg', '.webp', '.heic', '.heif'];
const SUPPORTED_MIME_TYPES = ['image/png', 'image/jpeg', 'image/webp', 'image/heic', 'image/heif'];

/** Whether the AI can read the format of a picked image. Checks the MIME type and the file name. */
export const isAllowedUnderstandImage = (asset: {
  uri: string;
  mimeType?: string | null;
}): boolean =>
  SUPPORTED_MIME_TYPES.includes(asset.mimeType?.toLowerCase() ?? '') ||
  SUPPORTED_EXTENSIONS.includes(getExtension(asset.uri.split('?')[0]!).toLowerCase());
