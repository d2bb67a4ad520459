import type { ChatConfig } from '@/model';

const FIELDS = [
  'backgroundMessage',
  'backgroundInterval',
  'backgroundMessageLimit',
  'replyMode',
  'waitTime',
] as const;

/** What the chat preferences change and check of the user's configuration. */
export type Preferences = Partial<Pick<ChatConfig, (typeof FIELDS)[number]>>;

export const pickPreferences = (config: Preferences): Preferences =>
  Object.fromEntries(FIELDS.map((field) => [field, config[field]]));

export const isSamePreferences = (one: Preferences, other: Preferences): boolean =>
  FIELDS.every((field) => one[field] === other[field]);

const MOST_SECONDS = 120_000;
const MOST_MESSAGES = 2000;

/** Brings the values down to what is allowed. An absent one means no limit, and stays absent. */
export const limitPreferences = (preferences: Preferences): Preferences => {
  const { backgroundInterval: interval, backgroundMessageLimit: limit } = preferences;
  return {
    ...preferences,
    backgroundInterval: interval && Math.min(interval, MOST_SECONDS),
    backgroundMessageLimit: limit && Math.min(limit, MOST_MESSAGES),
  };
};

const DEFAULT_WAIT = 3;

/** Why these preferences cannot be saved, as a translation key. */
export function findPreferenceFault(preferences: Preferences): string | undefined {
  const { backgroundMessage, backgroundInterval, backgroundMessageLimit } = preferences;
  if (backgroundMessage) {
    if (backgroundInterval !== undefined && backgroundInterval < 60) return '互动检测频率最少1分钟';
    if (backgroundMessageLimit !== undefined && backgroundMessageLimit < 1)
      return '累积条数上限最少1条';
  }
  const wait = preferences.waitTime || DEFAULT_WAIT;
  if (preferences.replyMode === 'wait') {
    if (wait < 1) return '等待时间最少1秒';
    if (wait > 10) return '等待时间最多10秒';
  }
  return undefined;
}
