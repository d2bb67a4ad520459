import type { ChatConfig, UserProfile } from '@/model';
import { apiClient, type ApiRequestOptions } from '../api';
import { sendInOrderPerRecord } from '../events/sendInOrderPerRecord';
import { toBackend, toFrontend, type BackendProfile } from './convertProfile';

export const getProfile = async (options?: ApiRequestOptions): Promise<UserProfile> =>
  toFrontend(await apiClient.get<BackendProfile>('/v1/user/profile', undefined, options));

export const updateProfile = (profile: Partial<UserProfile>): Promise<unknown> =>
  sendInOrderPerRecord('profile', () => apiClient.patch('/v1/user/profile', toBackend(profile)));

/** Links the account to the profile that the app created before the sign-in. */
export const bindClientUid = (clientUid: string): Promise<unknown> =>
  apiClient.post('/v1/user/profile/bind-client-uid', { clientUid });

/** Uploads the chat configuration. The app never fetches it, so each device keeps its own. */
export const updateConfig = (config: ChatConfig): Promise<unknown> =>
  sendInOrderPerRecord('settings', () => apiClient.put('/v1/ai/settings', config));

/** Reports to the backend that the app was opened. */
export const sendOpenScreen = (): Promise<unknown> => apiClient.get('/v1/user/screen');

/** How the user found out about the app. */
interface UtmSource {
  utmSource?: string;
  utmDescription?: string;
}

export async function updateUtmSource(source: UtmSource): Promise<void> {
  await apiClient.patch('/v1/user/profile/utm', source);
}

/** Registers the device for push notifications. */
export const uploadDeviceToken = (token: string, vendor: string): Promise<unknown> =>
  apiClient.post('/v1/user/user/device/token', { token, vendor });
