import { useQuery } from '@tanstack/react-query';
import { i18n } from '@/core/i18n';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';
import { getInvitationStats, getInviteCode } from './invitationApi';

const EMPTY_INVITATION = { code: '', invitedCount: 0, totalReward: 0 };

async function fetchOwnInvitation() {
  const [{ inviteCode }, { stats }] = await Promise.all([getInviteCode(), getInvitationStats()]);
  return {
    code: inviteCode.inviteCode,
    invitedCount: stats.totalInvited,
    totalReward: stats.totalRewardPoints,
  };
}

/**
 * Fetches the user's own invitation code, and how many friends have used the code. Until both
 * requests have succeeded, all values are empty, and the button to copy the code is disabled. After
 * a failure, the next visit to the screen repeats the requests.
 */
export function useOwnInvitation() {
  const { data: invitation = EMPTY_INVITATION } = useQuery({
    queryKey: ['invitation'],
    queryFn: fetchOwnInvitation,
    gcTime: 0,
  });

  /**
   * Copies the invitation code to the clipboard. Only call this function after the code has loaded.
   * Otherwise, it would copy an empty text.
   */
  async function copyCode(): Promise<void> {
    const toastOptions = { id: 'copy-toast' };
    try {
      await copyText(invitation.code);
      toast.success(i18n.t('{{text}}已复制', { text: i18n.t('邀请码') }), toastOptions);
    } catch {
      toast.error(i18n.t('复制失败'), toastOptions);
    }
  }

  return { ...invitation, copyCode: () => void copyCode() };
}
