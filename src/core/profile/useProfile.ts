import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query';
import { usePathname } from 'expo-router';
import { useCallback, useEffect, useMemo } from 'react';
import { LoginType, type UserProfile } from '@/model';
import { sensorTrack } from '../analytics';
import { WITHOUT_ERROR_TOASTS } from '../api';
import { setSentryUser } from '../diagnostics';
import { queryKeys } from '../query';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { getProfile, updateProfile } from './profileApi';
import { getTascalId, getUserId } from './storedIds';

const appIcon: number = require('../../../assets/images/icon.png');

/** The id of the user who was identified last in analytics and crash reports. */
let identifiedUserId = '';

/** Lets `identifyUser` run again, even if the same user signs in. Call it when a session ends. */
export function resetProfileLoaded(): void {
  identifiedUserId = '';
}

/**
 * Stores the user's id, and identifies the user in analytics and crash reports, once for each
 * sign-in. Many components call this function. Compare ids instead of setting a flag, because a
 * component that mounts during a sign-out may still pass the old user.
 */
function identifyUser(id: string): void {
  if (id === identifiedUserId) return;
  identifiedUserId = id;
  SyncStorage.note(STORAGE_KEYS.USER_ID, id);
  sensorTrack.loginSensors(id);
  void setSentryUser(id);
  sensorTrack.startView(true);
}

const withDefaults = (profile: UserProfile | undefined, userId = ''): UserProfile => ({
  name: '',
  status: '',
  ...profile,
  id: profile?.id || userId,
  avatar: profile?.avatar || appIcon,
});

/** Returns the method with which the user can sign in to the account again. */
function getLoginType(profile?: UserProfile): LoginType | undefined {
  if (!profile?.id) return undefined;
  if (profile.appleId) return LoginType.APPLE;
  if (profile.googleId) return LoginType.GOOGLE;
  if (profile.phoneNumber) return LoginType.PHONE;
  if (profile.email) return LoginType.EMAIL;
  return undefined;
}

const profileQuery = queryOptions({ queryKey: [queryKeys.profile], queryFn: () => getProfile() });

/** Returns the profile of the signed-in user. All screens share one copy. */
export function useProfile() {
  const queryClient = useQueryClient();
  const isSignInScreen = usePathname() === '/setting/sign-in';
  const { data } = useQuery({ ...profileQuery, staleTime: Infinity, enabled: !isSignInScreen });

  const userId = getUserId();
  const tascalId = getTascalId();
  const profile = useMemo(
    () => ({ ...withDefaults(data, userId), uid2: data?.uid2 || tascalId || '' }),
    [data, userId, tascalId],
  );

  const loadedId = data?.id;
  const loadedTascalId = data?.uid2;
  useEffect(() => {
    if (loadedId) identifyUser(loadedId);
  }, [loadedId]);
  useEffect(() => {
    if (loadedTascalId && loadedTascalId !== getTascalId()) {
      SyncStorage.note(STORAGE_KEYS.TASCAL_ID, loadedTascalId);
    }
  }, [loadedTascalId]);

  /** Fetches the profile again. If that fails, resolves to the cached profile. Never rejects. */
  const refetch = useCallback(async (): Promise<UserProfile> => {
    // Cancel a fetch in flight: its response may be older than changes that the caller has just
    // saved.
    await queryClient.cancelQueries({ queryKey: profileQuery.queryKey });
    const fetchedProfile = await queryClient
      .fetchQuery({ ...profileQuery, queryFn: () => getProfile(WITHOUT_ERROR_TOASTS) })
      .catch(() => undefined);
    const cachedProfile = queryClient.getQueryData(profileQuery.queryKey);
    return withDefaults(fetchedProfile ?? cachedProfile, getUserId());
  }, [queryClient]);

  /**
   * Saves changes on the server, and resolves to the new profile. Rejects if they were not saved.
   */
  const update = useCallback(
    async (changes: Partial<UserProfile>): Promise<UserProfile> => {
      const ownerId = getUserId();
      await updateProfile(changes);
      // Show the saved changes even if fetching the profile fails.
      queryClient.setQueryData(profileQuery.queryKey, (cachedProfile) =>
        cachedProfile && cachedProfile.id === ownerId
          ? { ...cachedProfile, ...changes }
          : cachedProfile,
      );
      return refetch();
    },
    [queryClient, refetch],
  );

  return {
    profile,
    /** Whether the profile was loaded. The name is empty before that. */
    isKnown: !!data,
    refetch,
    update,
    getLoginTypeFromSeverProfile: () => getLoginType(data),
  };
}
