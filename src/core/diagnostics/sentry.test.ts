import { crashReporting } from '@/platform/crash-reporting';
import { STORAGE_KEYS, SyncStorage } from '../state';
import { initSentry, setSentryUser } from './sentry';

test('sets a user whose profile was loaded before crash reporting started', async () => {
  const setUser = jest.spyOn(crashReporting, 'setUser');
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'ann');
  await setSentryUser('ann');
  initSentry();
  await new Promise(process.nextTick);
  expect(setUser).toHaveBeenLastCalledWith(expect.objectContaining({ id: 'ann' }));
});
