import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import { revokeBrowserImageUrl } from '@/platform/images';
import type { GroupAvatarItem } from './avatarItems';
import { drawGroupAvatar } from './drawGroupAvatar';
import { GroupAvatarAuditComponent } from './GroupAvatarAuditComponent';

export type GroupAvatarCreationResult =
  /** `avatar` is the URL of the uploaded image. */
  | { status: 'created'; avatar: string }
  | { status: 'noMembers' }
  /** Moderation has refused the avatar, so another attempt is useless. */
  | { status: 'refused'; avatarAuditRejected: true }
  /**
   * The avatar could not be drawn, uploaded or checked. A later attempt may succeed.
   * With `avatarAuditRejected`, other features can treat this failure like a refusal.
   */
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
 * Lets screens of other features create group avatars and send them to moderation (the "audit"). No
 * feature uses this hook yet.
 */
export const useGroupAvatarAudit = () => ({ auditGroupAvatar, GroupAvatarAuditComponent });
