import { homeScreenWidget } from '@/platform/widget';
import { checkLocalImage, getLocalFilePrefix } from '../media';
import { cacheAvatar } from './avatarCache';

/*
 * A role's avatar takes two steps to the home-screen widget. `processAvatar` finds out where the
 * image is. `processWidgetAvatarUri` copies it to where the widget can read it.
 * `prepareAvatarForWidget` takes both steps.
 */

/**
 * The names of the images that are part of the widget. All other images may have to be copied to
 * the widget first.
 */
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
 * Returns the path of an avatar that the home-screen widget can read. Downloads or copies the image
 * if necessary. After a download, deletes the copy of `oldUri`, the role's previous avatar. Never
 * rejects: if the image cannot be copied, resolves to `uri` itself.
 */
export async function processWidgetAvatarUri(uri: string, oldUri?: string): Promise<string> {
  const directory = homeScreenWidget.cacheDirectory;
  const isRemote = uri.startsWith('http');
  const isUnreadableFile = uri.startsWith('file://') && !homeScreenWidget.canReadAppFiles;
  const needsCopy = isRemote || isUnreadableFile;
  return directory && needsCopy ? cacheAvatar(directory, uri, oldUri) : uri;
}

/**
 * Resolves to an image of the role's `avatar` that the home-screen widget can load. Copies the
 * image first if the widget cannot load the original.
 */
export async function prepareAvatarForWidget(avatar: string | number | undefined): Promise<string> {
  const uri = await processAvatar(avatar);
  return processWidgetAvatarUri(uri);
}

const MAX_CACHED_AVATARS = 5;

/**
 * Downloads the first few avatars in advance, so that the widget can show them without a delay.
 * Avatars that are stored on the device are copied later, by `prepareAvatarForWidget`.
 */
export function cacheContactsAvatars(contacts: { avatar?: string | number }[]): void {
  const avatars = new Set(contacts.map((contact) => contact.avatar));
  for (const avatar of [...avatars].slice(0, MAX_CACHED_AVATARS)) {
    if (typeof avatar === 'string' && avatar) void processWidgetAvatarUri(avatar);
  }
}
