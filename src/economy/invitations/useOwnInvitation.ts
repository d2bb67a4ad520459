import { useQuery } from '@tanstack/react-query';
import { i18n } from '@/core/i18n';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';
import { getInvitationStats, getInviteCode } from './invitationApi';

interface OwnInvitation {
  code: string;
  /** How many friends have used the code. */
  invitedCount: number;
  /** The Pirra (the app's currency) that the user has received for these friends. */
  totalReward: number;
}

async function fetchOwnInvitation(): Promise<OwnInvitation> {
  const [{ inviteCode }, { stats }] = await Promise.all([getInviteCode(), getInvitationStats()]);
  return {
    code: inviteCode.inviteCode,
    invitedCount: stats.totalInvited,
    totalReward: stats.totalRewardPoints,
  };
}

async function copyInvitationCode(code: string): Promise<void> {
  const toastOptions = { id: 'copy-toast' };
  try {
    await copyText(code);
    toast.success(i18n.t('{{text}}已复制', { text: i18n.t('邀请码') }), toastOptions);
  } catch {
    toast.error(i18n.t('复制失败'), toastOptions);
  }
}

/**
 * Fetches the user's own invitation code, and what the user has received for it. After a failure,
 * the next visit to the screen repeats the requests.
 */
export function useOwnInvitation(): { invitation?: OwnInvitation; copyCode: () => void } {
  const { data: invitation } = useQuery({
    queryKey: ['invitation'],
    queryFn: fetchOwnInvitation,
    gcTime: 0,
  });
  const copyCode = () => {
    if (invitation) void copyInvitationCode(invitation.code);
  };
  return { invitation, copyCode };
}
