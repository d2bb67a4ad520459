import { apiClient } from '@/core/api';

/** The part of an account's profile that other users can see. */
export interface PublicProfile {
  nickname?: string;
}

const SIBLING_APP_ACCOUNT_LINK_API_PATH = '/v1/auth/bind/uid2';

/**
 * Creates a code for linking the signed-in account to an account of the sibling app Tascal. The
 * code is valid for `ttl` seconds.
 */
export const generateTascalCode = (ttl: number) =>
  apiClient.post<{ code: string }>(`${SIBLING_APP_ACCOUNT_LINK_API_PATH}/code`, { ttl });

/**
 * Finds the user's account in Tascal, the sibling app, by a code that the user has copied from
 * there.
 */
export const getTascalUserInfo = (code: string) =>
  apiClient.post<PublicProfile>(`${SIBLING_APP_ACCOUNT_LINK_API_PATH}/check`, { code });

/** Checks the code, and links the signed-in account to the account that has created the code. */
export const verifyTascalCode = (code: string): Promise<unknown> =>
  apiClient.post(`${SIBLING_APP_ACCOUNT_LINK_API_PATH}/verify`, { code });

export const getPublicProfile = (uid: string) =>
  apiClient.post<PublicProfile>('/v1/user/profile/public', { uid });
