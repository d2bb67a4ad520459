import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import { revokeBrowserImageUrl } from '@/platform/images';
import type { GroupAvatarItem } from './avatarItems';
import { drawGroupAvatar } from './drawGroupAvatar';
import { GroupAvatarAuditComponent } from './GroupAvatarAuditComponent';

/**
 * `avatarAuditRejected` is for callers in other features, which do not distinguish a refused avatar
 * from a failed attempt.
 */
export type GroupAvatarCreationResult =
  /** `avatar` is the URL of the uploaded image. */
  | { status: 'created'; avatar: string }
  | { status: 'noMembers' }
  /** Moderation has refused the avatar, so another attempt is useless. */
  | { status: 'refused'; avatarAuditRejected: true }
  /** An image did not load, or the server could not be reached. Try again later. */
  | { status: 'unavailable'; avatarAuditRejected: true };

/**
 * Draws a group's avatar from the avatars of its members, uploads it and sends it to moderation. The
 * current screen must contain a `GroupAvatarAuditComponent`. Never rejects.
 */
export async function auditGroupAvatar(
  items: readonly GroupAvatarItem[],
): Promise<GroupAvatarCreationResult> {
  if (items.length === 0) return { status: 'noMembers' };
  try {
    const file = await drawGroupAvatar(items);
    const { success, imageUrl } = await checkImage(file).finally(() => revokeBrowserImageUrl(file));
    return success
      ? { status: 'created', avatar: imageUrl }
      : { status: 'refused', avatarAuditRejected: true };
  } catch (error) {
    logger.warning('[group] avatar audit failed, fallback', error);
    return { status: 'unavailable', avatarAuditRejected: true };
  }
}

/**
 * Everything that a screen of another feature needs to create group avatars. No feature uses this
 * hook yet.
 */
export const useGroupAvatarAudit = () => ({ auditGroupAvatar, GroupAvatarAuditComponent });
