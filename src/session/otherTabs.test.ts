import { apiClient } from '@/core/api';
import { SyncStorage } from '@/core/state';
import { storageRights } from '@/platform/storage';
import { followOtherTabs } from './otherTabs';
import { serveApi, storeSession, tokensOf } from './testing';

jest.mock('expo-router', () => ({ router: {} }));

/** What the other tab does is stored at once, and then told to this one. */
function changeElsewhere(key: string, newValue: string | null): void {
  const oldValue = localStorage.getItem(key);
  if (newValue === null) localStorage.removeItem(key);
  else localStorage.setItem(key, newValue);
  window.dispatchEvent(new StorageEvent('storage', { key, oldValue, newValue }));
}

const signIn = async (name: string) => {
  serveApi({ 'POST /loginOrSignup': { headers: tokensOf(name) } });
  await apiClient.post('/loginOrSignup');
  storeSession(name);
};

let stop: () => void;
beforeEach(() => {
  stop = followOtherTabs();
});
afterEach(() => {
  stop();
  storageRights.canWrite = true;
});

test('a tab goes on when another one renews the tokens', async () => {
  await signIn('anna');
  changeElsewhere('refreshToken', 'refresh-renewed');
  changeElsewhere('accessToken', 'access-renewed');
  expect(apiClient.getToken()).toBe('access-renewed');
});

test('a tab on the sign-in screen can still be signed in to', () => {
  apiClient.clearToken();
  changeElsewhere('user_id', 'ben');
  changeElsewhere('user_id', null);
  SyncStorage.setItem('accessToken', 'access-anna');
  expect(apiClient.getToken()).toBe('access-anna');
});

test('no request of a tab goes out with the tokens of the user who signed in in another one', async () => {
  await signIn('anna');
  const sent: unknown[] = [];
  let answer = (): void => undefined;
  const calls = serveApi({
    'POST /v1/messages': async (_, { headers }) => {
      sent.push(headers['x-zarp-access-token']);
      await new Promise<void>((resolve) => {
        answer = resolve;
      });
      return { status: 401 };
    },
    'POST /app_auth_tokens.refresh': { body: tokensOf('ben') },
  });
  const request = apiClient.post('/v1/messages', {});
  await new Promise((resolve) => setTimeout(resolve));
  for (const key of ['user_id', 'accessToken', 'refreshToken']) changeElsewhere(key, null);
  changeElsewhere('refreshToken', 'refresh-ben');
  changeElsewhere('accessToken', 'access-ben');
  changeElsewhere('user_id', 'ben');
  answer();
  await expect(request).rejects.toBeTruthy();

  const later = apiClient.post('/v1/messages', {});
  await new Promise((resolve) => setTimeout(resolve));
  answer();
  await expect(later).rejects.toBeTruthy();
  expect(sent).toEqual(['access-anna', '']);
  expect(calls).not.toContain('POST /app_auth_tokens.refresh');
  expect([apiClient.getToken(), localStorage.getItem('accessToken')]).toEqual([null, 'access-ben']);
});
