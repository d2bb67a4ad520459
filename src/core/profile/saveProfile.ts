import type { UserProfile } from '@/model';
import { WITHOUT_ERROR_TOASTS } from '../api';
import { queryClient } from '../query/queryClient';
import { addProfileDefaults } from './addProfileDefaults';
import { updateProfile } from './profileApi';
import { fetchProfileAndIdentifyUser, profileQuery } from './profileQuery';
import { getTascalId, getUserId } from './storedIds';

/**
 * Fetches the profile again, and updates it on all screens. If that fails, resolves to the cached
 * profile. Never rejects.
 */
export async function refetchProfile(): Promise<UserProfile> {
  // If the profile is being fetched, cancel that request: its response may not contain the changes
  // that the caller has just saved.
  await queryClient.cancelQueries({ queryKey: profileQuery.queryKey });
  const fetchedProfile = await queryClient
    .fetchQuery({
      ...profileQuery,
      staleTime: 0,
      queryFn: () => fetchProfileAndIdentifyUser(WITHOUT_ERROR_TOASTS),
    })
    .catch(() => undefined);
  const cachedProfile = queryClient.getQueryData(profileQuery.queryKey);
  return addProfileDefaults(fetchedProfile ?? cachedProfile, getUserId(), getTascalId());
}

/**
 * Saves changes on the server, updates the profile on all screens, and resolves to the new profile.
 * Rejects if the changes cannot be saved.
 */
export async function saveProfile(changes: Partial<UserProfile>): Promise<UserProfile> {
  const ownerId = getUserId();
  await updateProfile(changes);
  // Show the saved changes even if fetching the profile fails. If another user has signed in during
  // the request, the cache contains that user's profile, so leave it as it is.
  queryClient.setQueryData(profileQuery.queryKey, (cachedProfile) =>
    cachedProfile && cachedProfile.id === ownerId
      ? { ...cachedProfile, ...changes }
      : cachedProfile,
  );
  return refetchProfile();
}
