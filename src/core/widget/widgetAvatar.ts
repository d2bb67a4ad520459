import { widgetClient } from '@/platform/widget';
import { checkLocalImage, getLocalFilePrefix } from '../media';
import { cacheAvatar } from './avatarCache';

/*
 * The widget gets a role's avatar in two steps: `processAvatar` converts the stored reference to a
 * URL or path, and `processWidgetAvatarUri` copies that image if the widget cannot read it.
 */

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

/**
 * Copies the avatar at `uri` to where the widget can read it, and resolves to the path of the copy.
 * Resolves to `uri` itself if no copy is necessary or possible. After a download, deletes the copy
 * of `oldUri`, the role's previous avatar.
 */
export async function processWidgetAvatarUri(uri: string, oldUri?: string): Promise<string> {
  const directory = widgetClient.cacheDirectory;
  const isRemote = uri.startsWith('http');
  const isUnreadableFile = uri.startsWith('file://') && !widgetClient.canReadAppFiles;
  const needsCopy = isRemote || isUnreadableFile;
  return directory && needsCopy ? cacheAvatar(directory, uri, oldUri) : uri;
}

const MAX_CACHED_AVATARS = 5;

/**
 * Downloads the first few different avatars of a list in the background, so that the widget can
 * show them without a delay. Avatars that are stored on the device as a file name need no download:
 * `getMsgWidgetData` copies them when the widget shows them.
 */
export function cacheContactsAvatars(contacts: { avatar?: string | number }[]): void {
  const avatars = new Set(contacts.map((contact) => contact.avatar));
  for (const avatar of [...avatars].slice(0, MAX_CACHED_AVATARS)) {
    if (typeof avatar === 'string' && avatar) void processWidgetAvatarUri(avatar);
  }
}
