import {
  atomStore,
  configAtom,
  getTodayBackgroundCount,
  incrementTodayBackgroundCount,
  RESET,
  resetTodayBackgroundCount,
  SyncStorage,
} from '@/core/state';
import { mockApi } from '@/session/testing';
import { formatLimitedPositiveInteger, parseLimitedPositiveInteger } from './limitedInteger';
import {
  extractChatPreferences,
  findPreferenceProblem,
  limitChatPreferencesToMaxValues,
} from './preferenceFields';
import { saveGlobalChatPreferences } from './saveGlobalChatPreferences';

jest.mock('expo-router', () => ({ router: {} }));

test.each([
  ['', 0, ''],
  ['0', 0, ''],
  ['12a', 12, '12'],
  ['3000', 2000, '2000'],
])('the typed number "%s" is %d and shows as "%s"', (typed, value, shown) => {
  expect(parseLimitedPositiveInteger(typed)).toBe(value);
  expect(formatLimitedPositiveInteger(value)).toBe(shown);
});

test.each([
  [{ backgroundMessage: true, backgroundInterval: 0 }, '互动检测频率最少1分钟'],
  [{ backgroundMessage: false, backgroundInterval: 0 }, undefined],
  [{ backgroundMessage: true, backgroundMessageLimit: 0 }, '累积条数上限最少1条'],
  [{ backgroundMessage: true }, undefined],
  [{ replyMode: 'wait', waitTime: 12 } as const, '等待时间最多10秒'],
  [{ replyMode: 'wait', waitTime: 0.5 } as const, '等待时间最少1秒'],
  [{ replyMode: 'wait', waitTime: 0 } as const, undefined],
  [{ replyMode: 'immediately', waitTime: 12 } as const, undefined],
])('the check of %j returns %s', (preferences, fault) => {
  expect(findPreferenceProblem(preferences)).toBe(fault);
});

test('saving keeps the changes of other screens, and only a new limit resets the message count', async () => {
  atomStore.set(configAtom, RESET);
  resetTodayBackgroundCount();
  incrementTodayBackgroundCount(3);
  const opened = extractChatPreferences(atomStore.get(configAtom));
  atomStore.set(configAtom, (config) => ({ ...config, tapSuffixMode: 'auto' }));
  const sent: unknown[] = [];
  mockApi({
    'PUT /v1/ai/settings': (body) => {
      sent.push(JSON.parse(String(body)));
      return { status: sent.length === 1 ? 200 : 503 };
    },
  });

  await saveGlobalChatPreferences(
    limitChatPreferencesToMaxValues({ ...opened, backgroundInterval: 999_999 }),
  );
  expect(sent[0]).toMatchObject({ tapSuffixMode: 'auto', backgroundInterval: 120_000 });
  expect(getTodayBackgroundCount()).toBe(3);

  await expect(
    saveGlobalChatPreferences({ ...opened, backgroundMessageLimit: undefined }),
  ).rejects.toThrow();
  expect(sent[1]).not.toHaveProperty('backgroundMessageLimit');
  // The device keeps preferences even if the server could not store them.
  expect(JSON.parse(SyncStorage.getItem('config')!)).toEqual(sent[1]);
  expect(getTodayBackgroundCount()).toBe(0);
});
