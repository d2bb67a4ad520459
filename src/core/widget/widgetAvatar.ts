import { widgetClient } from '@/platform/widget';
import { checkLocalImage, getLocalFilePrefix } from '../media';
import { cacheAvatar } from './avatarCache';

/*
 * A role's avatar takes two steps to the home-screen widget. `processAvatar` finds out where the
 * image is. `processWidgetAvatarUri` copies it to where the widget can read it. `getWidgetAvatarUri`
 * takes both steps.
 */

/** The names of the images that are built into the widget. They need no copy. */
export const WIDGET_IMAGES = { appIcon: 'icon', defaultAvatar: 'default_avatar' } as const;

/**
 * Converts the `avatar` of a role to a URL, a path, or one of the `WIDGET_IMAGES`. A number stands
 * for an avatar in the app's bundle, which the widget cannot read, so it shows the app's icon.
 */
export async function processAvatar(avatar: string | number | undefined): Promise<string> {
  if (!avatar || typeof avatar !== 'string') return WIDGET_IMAGES.appIcon;
  if (avatar.startsWith('http')) return avatar;
  const isStored = await checkLocalImage(avatar);
  const path = isStored ? getLocalFilePrefix(avatar) : undefined;
  return path || WIDGET_IMAGES.defaultAvatar;
}

/**
 * Copies the avatar at `uri` to where the widget can read it, and resolves to the path of the copy.
 * Resolves to `uri` itself if no copy is possible or necessary, as for `WIDGET_IMAGES`. After a
 * download, deletes the copy of `oldUri`, the role's previous avatar.
 */
export async function processWidgetAvatarUri(uri: string, oldUri?: string): Promise<string> {
  const directory = widgetClient.cacheDirectory;
  const isRemote = uri.startsWith('http');
  const isUnreadableFile = uri.startsWith('file://') && !widgetClient.canReadAppFiles;
  const needsCopy = isRemote || isUnreadableFile;
  return directory && needsCopy ? cacheAvatar(directory, uri, oldUri) : uri;
}

/**
 * Resolves to what the widget can show for the `avatar` of a role: the path of a copy, one of the
 * `WIDGET_IMAGES`, or a URL if the image could not be copied.
 */
export async function getWidgetAvatarUri(avatar: string | number | undefined): Promise<string> {
  const uri = await processAvatar(avatar);
  return processWidgetAvatarUri(uri);
}

const MAX_CACHED_AVATARS = 5;

/**
 * Downloads the first few different avatars of a list in the background, so that the widget can
 * show them without a delay. Avatars that are stored on the device as a file name need no download:
 * `getWidgetAvatarUri` copies them when the widget shows them.
 */
export function cacheContactsAvatars(contacts: { avatar?: string | number }[]): void {
  const avatars = new Set(contacts.map((contact) => contact.avatar));
  for (const avatar of [...avatars].slice(0, MAX_CACHED_AVATARS)) {
    if (typeof avatar === 'string' && avatar) void processWidgetAvatarUri(avatar);
  }
}
