import { useCallback, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import { releaseImage } from '@/platform/images';
import type { AvatarItem } from './avatarItems';
import { MAX_AVATAR_IMAGES } from './layOutImages';
import { createOffscreenGrid } from './offscreenGrid';

/** The result of creating a group's avatar. Empty if the group has no members. */
interface GroupAvatarResult {
  /** The URL of the new avatar. */
  avatar?: string;
  /** Despite its name, set whenever no avatar was created. `failure` contains the reason. */
  avatarAuditRejected?: true;
  /**
   * - "refused": moderation has refused the avatar, so another attempt is useless.
   * - "unavailable": an image did not load, or the server could not be reached. Try again later.
   */
  failure?: 'refused' | 'unavailable';
}

/**
 * Returns a function that creates a group's avatar from the avatars of its members, and sends it to
 * moderation. The function never rejects. The caller must mount `GroupAvatarAuditComponent`, which
 * is invisible.
 */
export function useGroupAvatarAudit() {
  const [{ OffscreenGrid, renderToFile }] = useState(createOffscreenGrid);

  const auditGroupAvatar = useCallback(
    async (items: readonly AvatarItem[]): Promise<GroupAvatarResult> => {
      if (items.length === 0) return {};
      try {
        const file = await renderToFile(items.slice(0, MAX_AVATAR_IMAGES));
        const { success, imageUrl } = await checkImage(file).finally(() => releaseImage(file));
        return success ? { avatar: imageUrl } : { avatarAuditRejected: true, failure: 'refused' };
      } catch (error) {
        logger.warning('[group] avatar audit failed, fallback', error);
        return { avatarAuditRejected: true, failure: 'unavailable' };
      }
    },
    [renderToFile],
  );

  return { auditGroupAvatar, GroupAvatarAuditComponent: OffscreenGrid };
}
