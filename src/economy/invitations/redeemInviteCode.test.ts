import { AxiosError } from 'axios';
import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { redeemInviteCode } from './redeemInviteCode';

test('after a sign-out, the balance of the next user is not used to find the reward', async () => {
  expectLogs('领取奖励失败');
  const get = jest.spyOn(apiClient, 'get').mockResolvedValue({ asset: { balance: 100 } });
  const lostResponse = new AxiosError('Network Error', 'ERR_NETWORK');
  jest
    .spyOn(apiClient, 'post')
    .mockRejectedValueOnce(lostResponse)
    .mockImplementationOnce(async () => {
      abortAllRunningTasksOfSession();
      throw lostResponse;
    });
  expect(await redeemInviteCode('ABC123')).toBe(false);
  expect(get).toHaveBeenCalledTimes(1);
  get.mockRestore();
});

test('a redeemed code counts as a success even if the storage is full', async () => {
  jest.spyOn(apiClient, 'get').mockResolvedValue({ asset: { balance: 100 } });
  jest.spyOn(apiClient, 'post').mockResolvedValue({ inviteeRewardPoints: 100 });
  jest.spyOn(SyncStorage, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError');
  });
  expect(await redeemInviteCode('ABC123')).toBe(true);
  expect(toast.success).toHaveBeenCalledTimes(1);
  expect(toast.error).not.toHaveBeenCalled();
});
