import { apiClient } from '@/core/api';

/** What others can see of an account. */
export interface PublicProfile {
  nickname?: string;
}

const BIND = '/v1/auth/bind/uid2';

/** A code under which the signed-in account can be joined with one of the sibling app. */
export const generateTascalCode = (ttl: number) =>
  apiClient.post<{ code: string }>(`${BIND}/code`, { ttl });

/** Whose code it is. */
export const getTascalUserInfo = (code: string) =>
  apiClient.post<PublicProfile>(`${BIND}/check`, { code });

/** Joins the signed-in account with the one that the code stands for. */
export const verifyTascalCode = (code: string): Promise<unknown> =>
  apiClient.post(`${BIND}/verify`, { code });

export const getPublicProfile = (uid: string) =>
  apiClient.post<PublicProfile>('/v1/user/profile/public', { uid });
