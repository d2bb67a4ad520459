import { queryOptions } from '@tanstack/react-query';
import type { UserProfile } from '@/model';
import type { ApiRequestOptions } from '../api';
import { getSessionSignal, rejectIfAborted } from '../events/signals';
import { queryKeys } from '../query/queryKeys';
import { identifyUser } from './identifyUser';
import { getProfile } from './profileApi';

/**
 * Fetches the profile of the signed-in user, and stores the user's ids on the device. Rejects if
 * the user signs out in the meantime.
 */
export async function fetchProfileAndIdentifyUser(
  options?: ApiRequestOptions,
): Promise<UserProfile> {
  const profile = await rejectIfAborted(getSessionSignal(), getProfile(options));
  identifyUser(profile);
  return profile;
}

/** The cached profile of the signed-in user, which all screens share. */
export const profileQuery = queryOptions({
  queryKey: [queryKeys.profile],
  queryFn: () => fetchProfileAndIdentifyUser(),
});
