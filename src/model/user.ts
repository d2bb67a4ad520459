import type { Gender } from './contact';

export enum LoginType {
  APPLE = 'apple',
  PHONE = 'phone',
  EMAIL = 'email',
  HUAWEI = 'huawei',
  IOS = 'ios',
  ANDROID = 'android',
  GOOGLE = 'google',
}

/** The user's chat configuration, kept on the device and sent whole to the backend. */
export interface ChatConfig {
  /** Roles may write first while the app runs. */
  backgroundMessage: boolean;
  /** Most messages that roles may write first in one day; absent means no limit. */
  backgroundMessageLimit?: number;
  /** Seconds between two checks whether a role writes first. */
  backgroundInterval: number;
  /** Seconds before a reply in the reply mode "wait". */
  waitTime: number;
  /**
   * Nobody can choose it any more. Only a value that an earlier version has stored leads to the code
   * for "wait" and "scroll", until the next start puts it right (`useReplyModeReset`).
   */
  replyMode: 'immediately' | 'wait' | 'scroll';
  currentTheme: string;
  translateLanguage: string;
  /** The chosen AI model. */
  routingKey: string;
  autoTranslate: boolean;
  /** Whose words follow when a role taps the user: the model's ("auto") or the user's own. */
  tapSuffixMode?: 'auto' | 'custom';
  tapSuffixText?: string;
  /** Written by earlier versions only. */
  customBubbleStyle?: Record<string, unknown>;
}

/** The signed-in user. */
export interface UserProfile {
  id: string;
  /** The linked account of the sibling app. */
  uid2?: string;
  name: string;
  /** The status line. */
  status: string;
  /** The app's own language code: "zh-TW", "en", "ind", "ja" or "ko". */
  languageCode?: string;
  /** An address, or the app icon when the user has none. */
  avatar?: string | number;
  gender?: Gender;
  /** "YYYY-MM-DD" */
  birthday?: string;
  createdAt?: number | string;
  isBetaUser?: boolean;
  permissionDetails?: { allowDangerousEdit?: boolean };
  appleId?: string;
  googleId?: string;
  phoneNumber?: string;
  email?: string;
}
