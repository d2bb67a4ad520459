import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import type { ChatGroup } from '@/model';
import { revokeBrowserImageUrl } from '@/platform/images';
import type { GroupAvatarItem } from './avatarItems';
import { drawGroupAvatar } from './drawGroupAvatar';

/**
 * The fields of a group that describe its new avatar. `avatarAuditRejected` means that moderation
 * has refused the avatar. If both fields are missing, there is no avatar yet, and a later
 * attempt may succeed.
 */
export type CreatedGroupAvatar = Pick<ChatGroup, 'avatar' | 'avatarAuditRejected'>;

/**
 * Draws a group's avatar from the avatars of its members, uploads it and sends it to moderation.
 * Needs an `OffscreenAvatarRenderer` on the current screen. Never rejects.
 */
export async function createGroupAvatar(
  items: readonly GroupAvatarItem[],
): Promise<CreatedGroupAvatar> {
  if (items.length === 0) return {};
  try {
    const file = await drawGroupAvatar(items);
    const { success, imageUrl } = await checkImage(file).finally(() => revokeBrowserImageUrl(file));
    return success ? { avatar: imageUrl } : { avatarAuditRejected: true };
  } catch (error) {
    logger.warning('[group] avatar audit failed, fallback', error);
    return {};
  }
}
