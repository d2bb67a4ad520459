import { apiClient } from '@/core/api';
import { SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { claimInvitation } from './claimInvitation';

test('a code that has paid is no failure, though the device has no room to note it', async () => {
  jest.spyOn(apiClient, 'post').mockResolvedValue({ inviteeRewardPoints: 100 });
  jest.spyOn(SyncStorage, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError');
  });
  expect(await claimInvitation('ABC123')).toBe(true);
  expect(toast.success).toHaveBeenCalledTimes(1);
  expect(toast.error).not.toHaveBeenCalled();
});
