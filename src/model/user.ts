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

/** The user's settings for chats. Each change sends all of them to the backend. */
export interface ChatConfig {
  /** Whether roles may send messages of their own accord while the app runs. */
  backgroundMessage: boolean;
  /**
   * The maximum number of messages per day that roles send of their own accord. Unlimited if
   * missing.
   */
  backgroundMessageLimit?: number;
  /**
   * The interval, in seconds, at which the app checks whether a role should send a message of its
   * own accord.
   */
  backgroundInterval: number;
  /**
   * How many seconds after the user's last keystroke the app requests the role's reply. Only used
   * in the reply mode "wait", which the app no longer offers.
   */
  waitTime: number;
  /**
   * Always "immediately". The other values exist only in data from earlier app versions, and are
   * reset when the app starts (`useResetReplyModeToDefault`).
   */
  replyMode: 'immediately' | 'wait' | 'scroll';
  currentTheme: string;
  translateLanguage: string;
  /** The key of the AI model that the user has chosen. */
  routingKey: string;
  autoTranslate: boolean;
  /**
   * Who writes the text after "X nudged Y" when a role nudges the user: the AI ("auto") or the user
   * ("custom").
   */
  tapSuffixMode?: 'auto' | 'custom';
  tapSuffixText?: string;
  /** Only exists in data from earlier app versions. */
  customBubbleStyle?: Record<string, unknown>;
}

/** The signed-in user. */
export interface UserProfile {
  id: string;
  /** The id of the user's account in Tascal, the sibling app, if the accounts are joined. */
  uid2?: string;
  name: string;
  /** The status text under the name. */
  status: string;
  /** A language code of the app: "zh-TW", "en", "ind", "ja" or "ko". */
  languageCode?: string;
  /** A URL, or the app icon if the user has no avatar. */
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
