import { homeScreenWidget } from '@/platform/widget';
import { checkLocalImage, resolveImageUri } from '../media';
import { cacheAvatar } from './avatarCache';

/**
 * The names of the images that are part of the widget. All other images may have to be copied to
 * the widget first.
 */
export const WIDGET_IMAGES = { appIcon: 'icon', defaultAvatar: 'default_avatar' } as const;

/** Resolves to the URL or `file://` URI of a role's avatar, or to one of the `WIDGET_IMAGES`. */
export async function findAvatarUri(avatar: string | number | undefined): Promise<string> {
  // Avatars from the app's bundle are numbers.
  if (!avatar || typeof avatar === 'number') return WIDGET_IMAGES.appIcon;
  if (avatar.startsWith('http')) return avatar;
  const isStored = await checkLocalImage(avatar);
  const uri = isStored ? resolveImageUri(avatar) : undefined;
  return uri || WIDGET_IMAGES.defaultAvatar;
}

/**
 * Copies an avatar to where the widget can read it, if necessary. Resolves to the path of the copy,
 * or to `uri` if no copy is necessary or possible. Never rejects.
 *
 * @param oldUri The role's previous avatar. Its copy is deleted after the new avatar was
 * downloaded.
 */
export async function copyAvatarForWidget(uri: string, oldUri?: string): Promise<string> {
  const directory = homeScreenWidget.cacheDirectory;
  const isRemote = uri.startsWith('http');
  const isUnreadableFile = uri.startsWith('file://') && !homeScreenWidget.canReadAppFiles;
  const needsCopy = isRemote || isUnreadableFile;
  if (!directory || !needsCopy) return uri;
  return (await cacheAvatar(directory, uri, oldUri)) ?? uri;
}

/** Resolves to the path, URL or name with which the widget finds a role's avatar. Never rejects. */
export async function prepareAvatarForWidget(avatar: string | number | undefined): Promise<string> {
  const uri = await findAvatarUri(avatar);
  return copyAvatarForWidget(uri);
}

/**
 * How many avatars are downloaded in advance. Further avatars are downloaded when the widget shows
 * them.
 */
const MAX_AVATARS_CACHED_IN_ADVANCE = 5;

/** Downloads the first avatars in advance, so that the widget can show them without a delay. */
export function cacheContactsAvatars(contacts: { avatar?: string | number }[]): void {
  const avatars = new Set(contacts.map((contact) => contact.avatar));
  for (const avatar of [...avatars].slice(0, MAX_AVATARS_CACHED_IN_ADVANCE)) {
    if (typeof avatar === 'string' && avatar) void copyAvatarForWidget(avatar);
  }
}
