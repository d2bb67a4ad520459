import type { ChatConfig } from '@/model';

const PREFERENCE_FIELDS = [
  'backgroundMessage',
  'backgroundInterval',
  'backgroundMessageLimit',
  'replyMode',
  'waitTime',
] as const;

/** The fields of the chat configuration that the preferences screen saves. */
export type ChatPreferences = Pick<ChatConfig, (typeof PREFERENCE_FIELDS)[number]>;

export const extractChatPreferences = (config: ChatConfig): ChatPreferences => ({
  backgroundMessage: config.backgroundMessage,
  backgroundInterval: config.backgroundInterval,
  backgroundMessageLimit: config.backgroundMessageLimit,
  replyMode: config.replyMode,
  waitTime: config.waitTime,
});

export const arePreferencesEqual = (first: ChatPreferences, second: ChatPreferences): boolean =>
  PREFERENCE_FIELDS.every((field) => first[field] === second[field]);

const MAX_PROACTIVE_MESSAGE_INTERVAL_S = 120_000;
const MAX_PROACTIVE_MESSAGES_PER_DAY = 2000;

/** Caps the values at their maximum. A missing value means "no limit" and stays missing. */
export const limitChatPreferencesToMaxValues = (preferences: ChatPreferences): ChatPreferences => {
  const { backgroundInterval: interval, backgroundMessageLimit: limit } = preferences;
  return {
    ...preferences,
    backgroundInterval: interval && Math.min(interval, MAX_PROACTIVE_MESSAGE_INTERVAL_S),
    backgroundMessageLimit: limit && Math.min(limit, MAX_PROACTIVE_MESSAGES_PER_DAY),
  };
};

const DEFAULT_REPLY_DELAY_SECONDS = 3;

/**
 * Returns the reason why the preferences are invalid, as a translation key, or undefined if they
 * are valid.
 */
export function findPreferenceProblem(preferences: Partial<ChatPreferences>): string | undefined {
  const { backgroundMessage, backgroundInterval, backgroundMessageLimit } = preferences;
  if (backgroundMessage) {
    if (backgroundInterval !== undefined && backgroundInterval < 60) return '互动检测频率最少1分钟';
    if (backgroundMessageLimit !== undefined && backgroundMessageLimit < 1)
      return '累积条数上限最少1条';
  }
  const waitSeconds = preferences.waitTime || DEFAULT_REPLY_DELAY_SECONDS;
  if (preferences.replyMode === 'wait') {
    if (waitSeconds < 1) return '等待时间最少1秒';
    if (waitSeconds > 10) return '等待时间最多10秒';
  }
  return undefined;
}
