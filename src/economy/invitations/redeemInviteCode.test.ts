import { apiClient } from '@/core/api';
import { SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { redeemInviteCode } from './redeemInviteCode';

test('a redeemed code counts as a success even if the storage is full', async () => {
  // After a success, the app fetches the balance, but this test has no server.
  allowLogs('ECONNREFUSED');
  jest.spyOn(apiClient, 'post').mockResolvedValue({ inviteeRewardPoints: 100 });
  jest.spyOn(SyncStorage, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError');
  });
  expect(await redeemInviteCode('ABC123')).toBe(true);
  expect(toast.success).toHaveBeenCalledTimes(1);
  expect(toast.error).not.toHaveBeenCalled();
});
