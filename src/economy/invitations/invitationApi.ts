import { apiClient, QUIETLY } from '@/core/api';

const PATH = '/v1/campaign/invitation';

export const getInviteCode = () =>
  apiClient.get<{ inviteCode: { inviteCode: string } }>(`${PATH}/code`);

export const getInvitationStats = () =>
  apiClient.get<{ stats: { totalInvited: number; totalRewardPoints: number } }>(`${PATH}/stats`);

/** Names the friend who brought the user here, and pays both. */
export const bindInvitation = (body: { inviteCode: string }) =>
  apiClient.post<{ inviteeRewardPoints: number }>(`${PATH}/bind`, body, QUIETLY);

export const getInvitationRecords = (params?: Record<string, string | number | undefined>) =>
  apiClient.get(`${PATH}/records`, params);
