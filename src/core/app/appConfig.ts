import { Platform } from 'react-native';
import { deviceInfo } from '@/platform/device';
import { settings } from '@/platform/settings';
import app from '../../../app.json';

export const APP_CONFIG = app.expo;

export const isIos = Platform.OS === 'ios';
/** Also true in browsers, which this app treats like Android. */
export const isAndroid = !isIos;

/** The id of the app in the configuration service and the file storage. */
export const APP_ID = settings.appId;

/** Headers that identify the app version and the device. Sent with every backend request. */
export const APP_IDENTITY_HEADERS: Readonly<Record<string, string>> = {
  'App-Version': APP_CONFIG.version,
  'App-BuildNo': isAndroid ? String(APP_CONFIG.android.versionCode) : '1',
  'App-BundleId': APP_CONFIG.slug,
  OS: deviceInfo.osName,
  'OS-Version': deviceInfo.osVersion,
  Manufacturer: deviceInfo.manufacturer,
  Model: deviceInfo.modelName,
};

/**
 * The keys under which the API client stores its tokens and settings. Signing out removes only the
 * tokens.
 */
export const API_STORAGES = {
  ENV: 'apiEnv',
  REFRESH_TOKEN: 'refreshToken',
  ACCESS_TOKEN: 'accessToken',
  CUSTOM_VERSION: 'apiCustomVersion',
} as const;
