import { useQuery } from '@tanstack/react-query';
import { i18n } from '@/core/i18n';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';
import { getInvitationStats, getInviteCode } from './invitationApi';

const NOTHING = { code: '', invitedCount: 0, totalReward: 0 };

async function readInvitation() {
  const [{ inviteCode }, { stats }] = await Promise.all([getInviteCode(), getInvitationStats()]);
  return {
    code: inviteCode.inviteCode,
    invitedCount: stats.totalInvited,
    totalReward: stats.totalRewardPoints,
  };
}

/** The user's own invite code, and what it has brought. Both or neither are known. */
export function useInvitation() {
  const { data: invitation = NOTHING } = useQuery({
    queryKey: ['invitation'],
    queryFn: readInvitation,
    gcTime: 0,
  });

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
