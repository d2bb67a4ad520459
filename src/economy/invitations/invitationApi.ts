import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';

const PATH = '/v1/campaign/invitation';

export const getInviteCode = () =>
  apiClient.get<{ inviteCode: { inviteCode: string } }>(`${PATH}/code`);

export const getInvitationStats = () =>
  apiClient.get<{ stats: { totalInvited: number; totalRewardPoints: number } }>(`${PATH}/stats`);

/** Redeems a friend's code, for which both users get a reward. */
export const bindInvitation = (body: { inviteCode: string }) =>
  apiClient.post<{ inviteeRewardPoints: number }>(`${PATH}/bind`, body, WITHOUT_ERROR_TOASTS);

export const getInvitationRecords = (params?: Record<string, string | number | undefined>) =>
  apiClient.get(`${PATH}/records`, params);
