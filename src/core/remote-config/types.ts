import type { Contact } from '@/model';
import type { AppLanguage } from '../i18n';

/**
 * A value for each interface language. For Indonesian, the app uses the code "ind", but the service
 * may use "id".
 */
export type ValueByLanguageCode<T> = Partial<Record<AppLanguage | 'id', T>>;

/** A role (an AI character) that new users get. */
export type DefaultRole = Required<
  Pick<
    Contact,
    | 'id'
    | 'name'
    | 'gender'
    | 'avatar'
    | 'lastMessage'
    | 'aiPersona'
    | 'speakingStyle'
    | 'commonExpressions'
    | 'myPersona'
    | 'memoryCount'
    | 'status'
    | 'isBusy'
    | 'blocked'
    | 'msgRange'
  >
>;

export interface AppVersionInfo {
  title: string;
  content: string;
  link: string;
}

export interface Changelog {
  version: string;
  description: AppVersionInfo;
  forceUpdate: boolean;
}

export interface Voice {
  id: string;
  name: string;
  desc: string;
  /** The URL of a sample recording. */
  url: string;
  [language: string]: unknown;
}

export interface VoiceList {
  male: Voice[];
  female: Voice[];
}

interface RemoteSticker {
  id: string;
  name: string;
  image: string;
  [field: string]: unknown;
}

interface RemoteStickerCategory {
  id: string;
  name: string;
  image: string;
  author?: { name: string; link: string };
  stickers: RemoteSticker[];
}

export interface TextsAddedToAiPrompts {
  systemPromptExtra: string;
  backgroundPromptExtra: string;
}

/** The campaign panel of the invitation screen. */
export interface IncentiveActivity {
  show: boolean;
  startTime: string;
  endTime: string;
  title: string;
  content: string;
  btnText: string;
  trackId: string;
  btnLink: string;
}

/**
 * The oldest versions that users may still use, although the service calls them "latest". Users of
 * older versions must update.
 */
interface MinAppVersions {
  android: string;
  ios: string;
  androidDescription?: ValueByLanguageCode<AppVersionInfo>;
  iosDescription?: ValueByLanguageCode<AppVersionInfo>;
}

/** Settings that the configuration service can change without an update of the app. */
export interface RemoteConfig {
  latestVersion: MinAppVersions;
  androidChangelog: Changelog;
  iosChangelog: Changelog;
  mainlandAndroidChangelog: Changelog;
  defaultContacts: DefaultRole[];
  summaryPrompt: ValueByLanguageCode<string> & { summaryPrompt?: string };
  templateRoleFilterTags: unknown;
  topicFilterTags: string[];
  iosAuditVersion: { version: string };
  androidAuditVersion: { version: string };
  voiceList: VoiceList;
  minBalanceForVoice: { minBalanceForVoice: number };
  stickersManager: { categories: RemoteStickerCategory[] };
  promptExtra: TextsAddedToAiPrompts;
  incentiveActivity: ValueByLanguageCode<IncentiveActivity>;
}
