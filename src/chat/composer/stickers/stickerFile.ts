import { getExtension } from '@/core/media';

/** An own sticker is called by this and its description. */
const OWN_PREFIX = '自定义_';

export const toOwnStickerName = (description: string): string => OWN_PREFIX + description;

/** What the user wrote of an own sticker. */
export const getDescription = (name: string): string => name.slice(name.indexOf('_') + 1);

const ALLOWED = ['.png', '.jpg', '.jpeg', '.webp', '.heic', '.heif', '.gif'];
const ALLOWED_TYPES = ALLOWED.map((ending) => `image/${ending.slice(1)}`);

/** Whether a picked picture can become a sticker: by its name, or in browsers by its type. */
export const isAllowedSticker = ({ uri, mimeType }: { uri: string; mimeType?: string }): boolean =>
  ALLOWED.includes(getExtension(uri.split('?')[0]!).toLowerCase()) ||
  ALLOWED_TYPES.includes(mimeType?.toLowerCase() ?? '');

export const isGif = ({ mimeType = '' }: { mimeType?: string }): boolean =>
  mimeType.toLowerCase().includes('gif');
