import { createRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import { revokeBrowserImageUrl } from '@/platform/images';
import type { GroupAvatarItem } from './avatarItems';
import { OffscreenAvatarGrid, type OffscreenAvatarGridHandle } from './OffscreenAvatarGrid';

interface GroupAvatarCreationFailure {
  /**
   * - "refused": moderation has refused the avatar, so another attempt is useless.
   * - "unavailable": an image did not load, or the server could not be reached. Try again later.
   */
  status: 'refused' | 'unavailable';
  /** @deprecated Also true if moderation could not be reached. Read `status` instead. */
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

/** Creates a function that draws avatars, and the invisible component in which it draws them. */
function createGroupAvatarModeration() {
  const grid = createRef<OffscreenAvatarGridHandle>();
  const GroupAvatarAuditComponent = () => <OffscreenAvatarGrid ref={grid} />;

  const auditGroupAvatar: CreateGroupAvatarFunction = async (items) => {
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
  };

  return { auditGroupAvatar, GroupAvatarAuditComponent };
}

/**
 * Returns a function that draws a group's avatar and sends the image to moderation. The caller must
 * render `GroupAvatarAuditComponent`, or the function returns "unavailable".
 */
export function useGroupAvatarAudit() {
  // Create the component only once. Otherwise, React would replace it in each render, even while it
  // is drawing an avatar.
  const [audit] = useState(createGroupAvatarModeration);
  return audit;
}
