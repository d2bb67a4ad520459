import { DEVICE_ID_KEY } from '../app/deviceId';

export const API_HEADER_KEYS = {
  ACCESS_TOKEN_KEY: 'x-zarp-access-token',
  REFRESH_TOKEN_KEY: 'x-zarp-refresh-token',
  DEVICE_ID_KEY,
  LOCALE_KEY: 'x-locale',
} as const;

export const USER_ID_HEADER = 'x-zarp-user-id';
export const REQUESTED_BACKEND_VERSION_HEADER = 'x-custom-version';
