import { apiClient } from '@/core/api';
import { useProfile } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { deviceInfo } from '@/platform/device';

/**
 * Returns whether the user may open the developer tools, or undefined while the profile is loading.
 */
export function useCanUseDevtools(): boolean | undefined {
  const { profile } = useProfile();
  if (profile.isBetaUser || apiClient.getEnv() !== 'prod' || !deviceInfo.isPhysicalDevice)
    return true;
  return queryClient.getQueryData([queryKeys.profile]) ? false : undefined;
}
