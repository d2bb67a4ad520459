import { getExtension } from './getExtension';

const UNDERSTOOD = ['.png', '.jpg', '.jpeg', '.webp', '.heic', '.heif'];
const UNDERSTOOD_TYPES = ['image/png', 'image/jpeg', 'image/webp', 'image/heic', 'image/heif'];

/** Whether the AI can look at a picked picture: by its type, else by its name. */
export const isAllowedUnderstandImage = (asset: {
  uri: string;
  mimeType?: string | null;
}): boolean =>
  UNDERSTOOD_TYPES.includes(asset.mimeType?.toLowerCase() ?? '') ||
  UNDERSTOOD.includes(getExtension(asset.uri.split('?')[0]!).toLowerCase());
