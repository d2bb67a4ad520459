import { act, renderHook } from '@testing-library/react-native';
import { getAiJson } from '@/ai';
import {
  activeChatContactIdAtom,
  atomStore,
  configAtom,
  DEFAULT_CHAT_CONFIG,
  incrementTodayBackgroundCount,
  resetTodayBackgroundCount,
  setContacts,
} from '@/core/state';
import { createTestDatabase } from '@/store/db/testing';
import { useBackgroundMessage } from './useBackgroundMessage';

jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), getAiJson: jest.fn() }));
jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  checkIsLoggedIn: () => true,
}));
jest.mock('@/core/balance', () => ({ useAssets: () => ({ balance: 5, refetch: jest.fn() }) }));
jest.mock('@/core/profile', () => ({
  ...jest.requireActual('@/core/profile'),
  useProfile: () => ({ profile: mockProfile }),
}));
jest.mock('@/core/remote-config', () => ({
  ...jest.requireActual('@/core/remote-config'),
  useCorvelConfig: () => ({ backgroundPromptExtra: '' }),
}));
const mockProfile = { id: 'user', name: 'Lin', status: '' };

beforeEach(async () => {
  await createTestDatabase();
  setContacts(() => [{ id: 'role', name: 'Mio' }]);
  jest.useFakeTimers({ now: new Date(2026, 4, 1, 23, 50) });
  jest.mocked(getAiJson).mockReset().mockResolvedValue('[]');
  resetTodayBackgroundCount();
});

test('roles write again on the day after the daily limit was reached', async () => {
  atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, backgroundMessageLimit: 1 });
  incrementTodayBackgroundCount();
  const { unmount } = renderHook(useBackgroundMessage);
  await jest.advanceTimersByTimeAsync(9 * 60_000);
  expect(getAiJson).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(9 * 60_000);
  expect(getAiJson).toHaveBeenCalledTimes(1);
  unmount();
  jest.useRealTimers();
});

test('the interval restarts when the user opens or closes a chat', async () => {
  atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, backgroundInterval: 600 });
  const { unmount } = renderHook(useBackgroundMessage);
  for (const activeChatId of ['other', null, 'other']) {
    await jest.advanceTimersByTimeAsync(4 * 60_000);
    act(() => atomStore.set(activeChatContactIdAtom, activeChatId));
  }
  expect(getAiJson).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(10 * 60_000);
  expect(getAiJson).toHaveBeenCalledTimes(1);
  unmount();
  jest.useRealTimers();
});
