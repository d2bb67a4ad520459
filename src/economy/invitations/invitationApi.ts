import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';

const INVITATION_PATH = '/v1/campaign/invitation';

export const getInviteCode = () =>
  apiClient.get<{ inviteCode: { inviteCode: string } }>(`${INVITATION_PATH}/code`);

export const getInvitationStats = () =>
  apiClient.get<{ stats: { totalInvited: number; totalRewardPoints: number } }>(
    `${INVITATION_PATH}/stats`,
  );

/** Redeems a friend's code, for which both users get a reward. */
export const bindInvitation = (body: { inviteCode: string }) =>
  apiClient.post<{ inviteeRewardPoints: number }>(`${INVITATION_PATH}/bind`, body, {
    ...WITHOUT_ERROR_TOASTS,
    needs: 'inviteeRewardPoints',
  });

export const getInvitationRecords = (params?: Record<string, string | number | undefined>) =>
  apiClient.get(`${INVITATION_PATH}/records`, params);
