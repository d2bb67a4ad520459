import { homeScreenWidget } from '@/platform/widget';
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
 * Converts a role's `avatar` to an image that the home-screen widget can show: a URL, a path, or
 * one of the `WIDGET_IMAGES`. Avatars from the app's bundle, which are numbers, become the app's
 * icon.
 */
export async function processAvatar(avatar: string | number | undefined): Promise<string> {
  if (!avatar || typeof avatar !== 'string') return WIDGET_IMAGES.appIcon;
  if (avatar.startsWith('http')) return avatar;
  const isStored = await checkLocalImage(avatar);
  const path = isStored ? getLocalFilePrefix(avatar) : undefined;
  return path || WIDGET_IMAGES.defaultAvatar;
}

/**
 * Copies the avatar to where the widget can read it, and resolves to the path of the copy. If no
 * copy is made, resolves to `uri`. `oldUri` is the role's previous avatar, whose copy is deleted
 * after a download.
 */
export async function processWidgetAvatarUri(uri: string, oldUri?: string): Promise<string> {
  const directory = homeScreenWidget.cacheDirectory;
  const isRemote = uri.startsWith('http');
  const isUnreadableFile = uri.startsWith('file://') && !homeScreenWidget.canReadAppFiles;
  const needsCopy = isRemote || isUnreadableFile;
  return directory && needsCopy ? cacheAvatar(directory, uri, oldUri) : uri;
}

/**
 * Makes a role's `avatar` available to the widget. Resolves to the path of a copy, or to the
 * original image if no copy is possible or necessary.
 */
export async function getWidgetAvatarUri(avatar: string | number | undefined): Promise<string> {
  const uri = await processAvatar(avatar);
  return processWidgetAvatarUri(uri);
}

const MAX_CACHED_AVATARS = 5;

/**
 * Downloads the first few avatars in advance, so that the widget can show them without a delay.
 * Avatars that are stored on the device are copied later, by `getWidgetAvatarUri`.
 */
export function cacheContactsAvatars(contacts: { avatar?: string | number }[]): void {
  const avatars = new Set(contacts.map((contact) => contact.avatar));
  for (const avatar of [...avatars].slice(0, MAX_CACHED_AVATARS)) {
    if (typeof avatar === 'string' && avatar) void processWidgetAvatarUri(avatar);
  }
}
