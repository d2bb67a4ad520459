import { crashReporting } from '@/platform/crash-reporting';
import { STORAGE_KEYS, SyncStorage } from '../state';
import { initSentry, setSentryUser } from './sentry';

test('crash reports know a user whose profile came before they began', async () => {
  const told = jest.spyOn(crashReporting, 'setUser');
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'ann');
  await setSentryUser('ann');
  initSentry();
  await new Promise(process.nextTick);
  expect(told).toHaveBeenLastCalledWith(expect.objectContaining({ id: 'ann' }));
});
