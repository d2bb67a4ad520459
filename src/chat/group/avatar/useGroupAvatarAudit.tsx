import { useCallback, useRef } from 'react';
import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import { revokeBrowserImageUrl } from '@/platform/images';
import type { GroupAvatarItem } from './avatarItems';
import { OffscreenAvatarGrid, type OffscreenAvatarGridHandle } from './OffscreenAvatarGrid';

/** The result if no avatar could be created for a group. */
interface GroupAvatarCreationFailure {
  /**
   * - "refused": moderation has refused the avatar, so another attempt is useless.
   * - "unavailable": an image did not load, or the server could not be reached. Try again later.
   */
  status: 'refused' | 'unavailable';
  /**
   * Always true, because it only marks that there is no new avatar. To find out whether moderation
   * has refused the avatar, read `status`.
   */
  avatarAuditRejected: true;
}

export type GroupAvatarCreationResult =
  { status: 'created'; avatar: string } | { status: 'noMembers' } | GroupAvatarCreationFailure;

/**
 * Creates a group's avatar from the avatars of its members, and sends it to moderation. Never
 * rejects.
 */
export type CreateGroupAvatarFunction = (
  items: readonly GroupAvatarItem[],
) => Promise<GroupAvatarCreationResult>;

/**
 * Returns a function that draws a group's avatar and sends the image to moderation. The caller must
 * render `GroupAvatarAuditComponent`, because the function draws the avatar in this invisible
 * component.
 */
export function useGroupAvatarAudit() {
  const grid = useRef<OffscreenAvatarGridHandle>(null);
  const GroupAvatarAuditComponent = useCallback(() => <OffscreenAvatarGrid ref={grid} />, []);

  const auditGroupAvatar: CreateGroupAvatarFunction = useCallback(async (items) => {
    if (items.length === 0) return { status: 'noMembers' };
    try {
      if (!grid.current) throw new Error('GroupAvatarAuditComponent is not mounted');
      const file = await grid.current.renderToFile(items);
      const { success, imageUrl } = await checkImage(file).finally(() =>
        revokeBrowserImageUrl(file),
      );
      return success
        ? { status: 'created', avatar: imageUrl }
        : { status: 'refused', avatarAuditRejected: true };
    } catch (error) {
      logger.warning('[group] avatar audit failed, fallback', error);
      return { status: 'unavailable', avatarAuditRejected: true };
    }
  }, []);

  return { auditGroupAvatar, GroupAvatarAuditComponent };
}
