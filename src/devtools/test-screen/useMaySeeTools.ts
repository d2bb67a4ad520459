import { apiClient } from '@/core/api';
import { useProfile } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { device } from '@/platform/device';

/** Whether the developers' tools are for this user. It is undefined until the profile has come. */
export function useMaySeeTools(): boolean | undefined {
  const { profile } = useProfile();
  if (profile.isBetaUser || apiClient.getEnv() !== 'prod' || !device.isPhysicalDevice) return true;
  return queryClient.getQueryData([queryKeys.profile]) ? false : undefined;
}
