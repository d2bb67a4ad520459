import { widgetClient } from '@/platform/widget';
import { checkLocalImage, getLocalFilePrefix } from '../media';
import { cacheAvatar } from './avatarCache';

/**
 * Copies the avatar at `uri` to where the widget can read it, and resolves to the path of the copy.
 * Deletes the copy of `oldUri`, the role's previous avatar. Resolves to `uri` itself if the widget
 * can read that, or if anything fails.
 */
export async function processWidgetAvatarUri(uri: string, oldUri?: string): Promise<string> {
  const directory = widgetClient.cacheDirectory;
  const isRemote = uri.startsWith('http');
  const isUnreadableFile = uri.startsWith('file://') && !widgetClient.canReadAppFiles;
  if (!directory || !(isRemote || isUnreadableFile)) return uri;
  try {
    return await cacheAvatar(directory, uri, oldUri);
  } catch {
    return uri;
  }
}

/**
 * Converts the `avatar` of a role to an image that the widget can find. Resolves to a URL, a path,
 * or the name of an image that the widget contains: "icon" for the avatars in the app's bundle, and
 * "default_avatar" for missing files.
 */
export async function processAvatar(avatar: string | number | undefined): Promise<string> {
  if (!avatar || typeof avatar !== 'string') return 'icon';
  if (avatar.startsWith('http')) return avatar;
  const isStored = await checkLocalImage(avatar);
  const path = isStored ? getLocalFilePrefix(avatar) : undefined;
  return path || 'default_avatar';
}

/** Resolves to a role's avatar in a form that the widget can show. Never rejects. */
export async function getWidgetAvatar(avatar: string | number | undefined): Promise<string> {
  const resolvedAvatar = await processAvatar(avatar);
  return processWidgetAvatarUri(resolvedAvatar);
}

const MAX_CACHED_AVATARS = 5;

/** Stores the first few different avatars of a list for the widget, in the background. */
export function cacheContactsAvatars(contacts: { avatar?: string | number }[]): void {
  const avatars = new Set(contacts.map((contact) => contact.avatar));
  for (const avatar of [...avatars].slice(0, MAX_CACHED_AVATARS)) {
    if (typeof avatar === 'string' && avatar) void processWidgetAvatarUri(avatar);
  }
}
