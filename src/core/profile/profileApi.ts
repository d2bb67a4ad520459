import type { ChatConfig, UserProfile } from '@/model';
import { apiClient, type ApiRequestOptions } from '../api';
import { inTurn } from '../events/inTurn';
import { toBackend, toFrontend, type BackendProfile } from './convertProfile';

export const getProfile = async (options?: ApiRequestOptions): Promise<UserProfile> =>
  toFrontend(await apiClient.get<BackendProfile>('/v1/user/profile', undefined, options));

/** Only the given fields change. */
export const updateProfile = (profile: Partial<UserProfile>): Promise<unknown> =>
  inTurn('profile', () => apiClient.patch('/v1/user/profile', toBackend(profile)));

/** Moves a profile that was made on the device before signing in to the account. */
export const bindClientUid = (clientUid: string): Promise<unknown> =>
  apiClient.post('/v1/user/profile/bind-client-uid', { clientUid });

export const updateConfig = (config: ChatConfig): Promise<unknown> =>
  inTurn('settings', () => apiClient.put('/v1/ai/settings', config));

/** Reports that the app was opened. */
export const sendOpenScreen = (): Promise<unknown> => apiClient.get('/v1/user/screen');

/** Where the user heard of the app. */
interface UtmSource {
  utmSource?: string;
  utmDescription?: string;
}

export async function updateUtmSource(source: UtmSource): Promise<void> {
  await apiClient.patch('/v1/user/profile/utm', source);
}

/** Registers the device for push messages. */
export const uploadDeviceToken = (token: string, vendor: string): Promise<unknown> =>
  apiClient.post('/v1/user/user/device/token', { token, vendor });
