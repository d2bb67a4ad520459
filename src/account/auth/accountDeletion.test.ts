import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { SyncStorage } from '@/core/state';
import { testDatabaseSettings } from '@/platform/database/testing';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { deactivateAccount } from './accountDeletion';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));
jest.spyOn(logger, 'error').mockImplementation();

test('an app that closes before the chats are deleted still has the tokens, and so tries again', async () => {
  const tokensDuringDeletion = new Set<string | null>();
  testDatabaseSettings.beforeStatement = () => {
    tokensDuringDeletion.add(SyncStorage.getItem('accessToken'));
  };
  storeSession('anna');
  mockApi();
  await deactivateAccount();
  testDatabaseSettings.beforeStatement = null;
  expect([...tokensDuringDeletion]).toEqual(['access-anna']);
  expect(SyncStorage.getItem('accessToken')).toBeNull();
});

test('if the device cannot be cleared, a scheduled deletion still signs the user out', async () => {
  testDatabaseSettings.beforeStatement = () => {
    throw new Error('The disk has failed');
  };
  storeSession('anna');
  mockApi();
  await deactivateAccount();
  expect(toast.error).not.toHaveBeenCalled();
  expect(SyncStorage.getItem('accessToken')).toBeNull();
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/setting/sign-in']);
});
