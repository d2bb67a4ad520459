import { useCallback, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import { releaseImage } from '@/platform/images';
import type { AvatarItem } from './avatarItems';
import { MOST_PICTURES } from './layPictures';
import { createOffscreenGrid } from './offscreenGrid';

/** What became of a group's new picture. Without members there is none. */
export interface GroupAvatarAudit {
  avatar?: string;
  /** There is no new picture, for whatever reason. */
  avatarAuditRejected?: true;
  /** There is none because moderation refused it. */
  isRefused?: true;
}

/**
 * Makes a group's picture from the faces of its members and has it moderated, one at a time. The
 * screen shows `GroupAvatarAuditComponent`, which nobody sees, or no picture can be made.
 */
export function useGroupAvatarAudit() {
  const [{ OffscreenGrid, draw }] = useState(createOffscreenGrid);

  const auditGroupAvatar = useCallback(
    async (items: readonly AvatarItem[]): Promise<GroupAvatarAudit> => {
      if (items.length === 0) return {};
      try {
        const file = await draw(items.slice(0, MOST_PICTURES));
        const { success, imageUrl } = await checkImage(file).finally(() => releaseImage(file));
        return success ? { avatar: imageUrl } : { avatarAuditRejected: true, isRefused: true };
      } catch (error) {
        logger.warning('[group] avatar audit failed, fallback', error);
        return { avatarAuditRejected: true };
      }
    },
    [draw],
  );

  return { auditGroupAvatar, GroupAvatarAuditComponent: OffscreenGrid };
}
