import { useEffect, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';
import { getInvitationStats, getInviteCode } from './invitationApi';

const NOTHING = { code: '', invitedCount: 0, totalReward: 0 };

/** The user's own invite code, and what it has brought. Both or neither are known. */
export function useInvitation() {
  const [invitation, setInvitation] = useState(NOTHING);

  useEffect(() => {
    let isShown = true;
    Promise.all([getInviteCode(), getInvitationStats()]).then(
      ([{ inviteCode }, { stats }]) => {
        if (!isShown) return;
        setInvitation({
          code: inviteCode.inviteCode,
          invitedCount: stats.totalInvited,
          totalReward: stats.totalRewardPoints,
        });
      },
      (error: unknown) => logger.warning('The invite code could not be loaded:', error),
    );
    return () => {
      isShown = false;
    };
  }, []);

  async function copyCode(): Promise<void> {
    try {
      await copyText(invitation.code);
      toast.success(i18n.t('{{text}}已复制', { text: i18n.t('邀请码') }), { id: 'copy-toast' });
    } catch {
      toast.error(i18n.t('复制失败'), { id: 'copy-toast' });
    }
  }

  return { ...invitation, copyCode: () => void copyCode() };
}
