import { getExtension } from '@/core/media';

/** The prefix in the names of custom stickers ("custom_"). The user's description follows. */
const CUSTOM_PREFIX = '自定义_';

export const toCustomStickerName = (description: string): string => CUSTOM_PREFIX + description;

/**
 * Returns the description that the user has entered for a custom sticker. The name of the sticker
 * contains this description after a prefix.
 */
export const getCustomStickerDescription = (name: string): string =>
  name.slice(name.indexOf('_') + 1);

const ALLOWED_EXTENSIONS = ['.png', '.jpg', '.jpeg', '.webp', '.heic', '.heif', '.gif'];
const ALLOWED_MIME_TYPES = ALLOWED_EXTENSIONS.map((extension) => `image/${extension.slice(1)}`);

/**
 * Whether the format of an image is allowed. In browsers, the URI has no extension, so check the
 * MIME type.
 */
export const isAllowedSticker = ({ uri, mimeType }: { uri: string; mimeType?: string }): boolean =>
  ALLOWED_EXTENSIONS.includes(getExtension(uri.split('?')[0]!).toLowerCase()) ||
  ALLOWED_MIME_TYPES.includes(mimeType?.toLowerCase() ?? '');

export const isGif = ({ mimeType = '' }: { mimeType?: string }): boolean =>
  mimeType.toLowerCase().includes('gif');
