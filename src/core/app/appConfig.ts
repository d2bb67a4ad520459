import { Platform } from 'react-native';
import { device } from '@/platform/device';
import { settings } from '@/platform/settings';
import app from '../../../app.json';

export const APP_CONFIG = app.expo;

export const isIos = Platform.OS === 'ios';
/** The browser counts as Android wherever the two differ. */
export const isAndroid = !isIos;

/** The app's project on the platform that serves its configuration. */
export const APP_ID = settings.appId;

/** Which installation speaks; sent with every backend request. */
export const APP_IDENTITY_HEADERS: Readonly<Record<string, string>> = {
  'App-Version': APP_CONFIG.version,
  'App-BuildNo': isAndroid ? String(APP_CONFIG.android.versionCode) : '1',
  'App-BundleId': APP_CONFIG.slug,
  OS: device.osName,
  'OS-Version': device.osVersion,
  Manufacturer: device.manufacturer,
  Model: device.modelName,
};

/** Where the API client keeps its state; a sign-out does not walk over these. */
export const API_STORAGES = {
  ENV: 'apiEnv',
  REFRESH_TOKEN: 'refreshToken',
  ACCESS_TOKEN: 'accessToken',
  CUSTOM_VERSION: 'apiCustomVersion',
} as const;
