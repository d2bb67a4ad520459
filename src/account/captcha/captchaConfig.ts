import { apiClient } from '@/core/api';

export interface CaptchaConfig {
  /** The captcha service's id for this app. */
  prefix: string;
  sceneId: string;
  region?: string;
  slideWidth?: number;
  slideHeight?: number;
  language?: string;
}

/**
 * The maximum number of times that the page checks whether the captcha service's script has loaded.
 * After the last check, the page reports an error.
 */
export const CAPTCHA_SCRIPT_MAX_WAIT = 50;
export const CAPTCHA_SCRIPT_POLL_INTERVAL = 100;
/** Time for the user to see the captcha's success message, in milliseconds. */
export const CAPTCHA_CLOSE_DELAY = 500;

/** The URL of the backend, which provides a captcha if no other captcha service is configured. */
const captchaServerUrl = process.env.EXPO_PUBLIC_API_URL || (globalThis.location?.origin ?? '');

export const ALIYUN_CAPTCHA_SCRIPT_URL =
  process.env.EXPO_PUBLIC_CAPTCHA_SCRIPT_URL || `${captchaServerUrl}/api/captcha.js`;

export const CAPTCHA_LOGO_URL = process.env.EXPO_PUBLIC_CAPTCHA_LOGO_URL ?? '';

const sceneId =
  apiClient.getEnv() === 'beta'
    ? process.env.EXPO_PUBLIC_CAPTCHA_SCENE_ID_BETA
    : process.env.EXPO_PUBLIC_CAPTCHA_SCENE_ID;

/**
 * The captcha's settings. `sceneId` depends on the server, but is set only once. So testers must
 * restart the app after switching to another server.
 */
export const CAPTCHA_DEFAULT_CONFIG: CaptchaConfig = {
  region: 'cn',
  prefix: process.env.EXPO_PUBLIC_CAPTCHA_PREFIX ?? 'local0',
  sceneId: sceneId ?? 'local000',
  language: 'cn',
};
