import { apiClient } from '@/core/api';
import { SyncStorage } from '@/core/state';
import { storageAccess } from '@/platform/storage';
import { watchSessionOfOtherTabs } from './otherTabs';
import { createTokenPair, mockApi, storeSession } from './testing';

jest.mock('expo-router', () => ({ router: {} }));

/**
 * Simulates a change in another tab: the value is stored first, then this tab receives the event.
 */
function changeInOtherTab(key: string, newValue: string | null): void {
  const oldValue = localStorage.getItem(key);
  if (newValue === null) localStorage.removeItem(key);
  else localStorage.setItem(key, newValue);
  window.dispatchEvent(new StorageEvent('storage', { key, oldValue, newValue }));
}

const signIn = async (name: string) => {
  mockApi({ 'POST /loginOrSignup': { headers: createTokenPair(name) } });
  await apiClient.post('/loginOrSignup');
  storeSession(name);
};

let stop: () => void;
beforeEach(() => {
  stop = watchSessionOfOtherTabs();
});
afterEach(() => {
  stop();
  storageAccess.canWrite = true;
});

test('a tab keeps its session when another tab refreshes the tokens', async () => {
  await signIn('anna');
  changeInOtherTab('refreshToken', 'refresh-renewed');
  changeInOtherTab('accessToken', 'access-renewed');
  expect(apiClient.getToken()).toBe('access-renewed');
});

test('a tab on the sign-in screen can still be signed in to', () => {
  apiClient.clearToken();
  changeInOtherTab('user_id', 'ben');
  changeInOtherTab('user_id', null);
  SyncStorage.setItem('accessToken', 'access-anna');
  expect(apiClient.getToken()).toBe('access-anna');
});

test('no request is sent with the tokens of a user who has signed in in another tab', async () => {
  await signIn('anna');
  const sentTokens: unknown[] = [];
  let respond = (): void => undefined;
  const calls = mockApi({
    'POST /v1/messages': async (_, { headers }) => {
      sentTokens.push(headers['x-zarp-access-token']);
      await new Promise<void>((resolve) => {
        respond = resolve;
      });
      return { status: 401 };
    },
    'POST /app_auth_tokens.refresh': { body: createTokenPair('ben') },
  });
  const request = apiClient.post('/v1/messages', {});
  await new Promise((resolve) => setTimeout(resolve));
  for (const key of ['user_id', 'accessToken', 'refreshToken']) changeInOtherTab(key, null);
  changeInOtherTab('refreshToken', 'refresh-ben');
  changeInOtherTab('accessToken', 'access-ben');
  changeInOtherTab('user_id', 'ben');
  respond();
  await expect(request).rejects.toBeTruthy();

  const later = apiClient.post('/v1/messages', {});
  await new Promise((resolve) => setTimeout(resolve));
  respond();
  await expect(later).rejects.toBeTruthy();
  expect(sentTokens).toEqual(['access-anna', '']);
  expect(calls).not.toContain('POST /app_auth_tokens.refresh');
  expect([apiClient.getToken(), localStorage.getItem('accessToken')]).toEqual([null, 'access-ben']);
});
