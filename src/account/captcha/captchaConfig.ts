import { apiClient } from '@/core/api';

export interface CaptchaConfig {
  /** The app's prefix at the captcha service. */
  prefix: string;
  sceneId: string;
  region?: string;
  slideWidth?: number;
  slideHeight?: number;
  language?: string;
}

/** How often a page looks for the service's script before it gives up. */
export const CAPTCHA_SCRIPT_MAX_WAIT = 50;
export const CAPTCHA_SCRIPT_POLL_INTERVAL = 100;
/** The service shows for so long that it is content. */
export const CAPTCHA_CLOSE_DELAY = 500;

/** The local backend brings a captcha of its own. */
const ownServer = process.env.EXPO_PUBLIC_API_URL || (globalThis.location?.origin ?? '');

export const ALIYUN_CAPTCHA_SCRIPT_URL =
  process.env.EXPO_PUBLIC_CAPTCHA_SCRIPT_URL || `${ownServer}/api/captcha.js`;

export const CAPTCHA_LOGO_URL = process.env.EXPO_PUBLIC_CAPTCHA_LOGO_URL ?? '';

const sceneId =
  apiClient.getEnv() === 'beta'
    ? process.env.EXPO_PUBLIC_CAPTCHA_SCENE_ID_BETA
    : process.env.EXPO_PUBLIC_CAPTCHA_SCENE_ID;

/** Built once: a change of the environment counts from the next start on. */
export const CAPTCHA_DEFAULT_CONFIG: CaptchaConfig = {
  region: 'cn',
  prefix: process.env.EXPO_PUBLIC_CAPTCHA_PREFIX ?? 'local0',
  sceneId: sceneId ?? 'local000',
  language: 'cn',
};
