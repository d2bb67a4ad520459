import type { GroupAvatarItem } from './avatarItems';
import { createGroupAvatar, type CreatedGroupAvatar } from './createGroupAvatar';
import { OffscreenAvatarRenderer } from './OffscreenAvatarRenderer';

/**
 * Like `createGroupAvatar`, but also sets `avatarAuditRejected` if the avatar could not be drawn,
 * uploaded or checked. Other features then need not distinguish a failure from a refusal.
 */
async function auditGroupAvatar(items: readonly GroupAvatarItem[]): Promise<CreatedGroupAvatar> {
  const created = await createGroupAvatar(items);
  const hasFailed = items.length > 0 && !created.avatar;
  return hasFailed ? { avatarAuditRejected: true } : created;
}

/**
 * Lets other features create group avatars and have them moderated. Their screens must render
 * `GroupAvatarAuditComponent`. No feature needs this yet.
 */
export const useGroupAvatarAudit = () => ({
  auditGroupAvatar,
  GroupAvatarAuditComponent: OffscreenAvatarRenderer,
});
