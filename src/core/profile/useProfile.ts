import { useQuery, useQueryClient, type QueryClient } from '@tanstack/react-query';
import { usePathname } from 'expo-router';
import { useMemo } from 'react';
import { LoginType, type UserProfile } from '@/model';
import { WITHOUT_ERROR_TOASTS } from '../api';
import { updateProfile } from './profileApi';
import { loadProfile, profileQuery } from './profileQuery';
import { getTascalId, getUserId } from './storedIds';

const appIcon: number = require('../../../assets/images/icon.png');

/**
 * Fills in missing fields of the profile. Until the profile is loaded, uses the ids that are stored
 * on the device. `tascalId` is the user's id in Tascal, another app whose accounts can be linked to
 * accounts of this app.
 */
const addProfileDefaults = (
  profile: UserProfile | undefined,
  userId: string | undefined,
  tascalId: string | undefined,
): UserProfile => ({
  name: '',
  status: '',
  ...profile,
  id: profile?.id || userId || '',
  uid2: profile?.uid2 || tascalId || '',
  avatar: profile?.avatar || appIcon,
});

/** Returns the sign-in method that the account uses. Undefined if the profile is not loaded. */
function getLoginType(profile: UserProfile | undefined): LoginType | undefined {
  if (!profile?.id) return undefined;
  if (profile.appleId) return LoginType.APPLE;
  if (profile.googleId) return LoginType.GOOGLE;
  if (profile.phoneNumber) return LoginType.PHONE;
  if (profile.email) return LoginType.EMAIL;
  return undefined;
}

/** Fetches the profile again. If that fails, resolves to the cached profile. Never rejects. */
async function refetchOrGetCachedProfile(queryClient: QueryClient): Promise<UserProfile> {
  // If the profile is being fetched, cancel that request: its response may not contain the changes
  // that the caller has just saved.
  await queryClient.cancelQueries({ queryKey: profileQuery.queryKey });
  const fetchedProfile = await queryClient
    .fetchQuery({ ...profileQuery, queryFn: () => loadProfile(WITHOUT_ERROR_TOASTS) })
    .catch(() => undefined);
  const cachedProfile = queryClient.getQueryData(profileQuery.queryKey);
  return addProfileDefaults(fetchedProfile ?? cachedProfile, getUserId(), getTascalId());
}

/**
 * Saves changes on the server, and resolves to the new profile. If the new profile cannot be
 * fetched, resolves to the cached profile with the saved changes.
 */
async function saveProfile(
  queryClient: QueryClient,
  changes: Partial<UserProfile>,
): Promise<UserProfile> {
  const ownerId = getUserId();
  await updateProfile(changes);
  // Show the saved changes even if fetching the profile fails.
  queryClient.setQueryData(profileQuery.queryKey, (cachedProfile) =>
    cachedProfile && cachedProfile.id === ownerId
      ? { ...cachedProfile, ...changes }
      : cachedProfile,
  );
  return refetchOrGetCachedProfile(queryClient);
}

/** Returns the profile of the signed-in user, which is fetched once for all screens. */
export function useProfile() {
  const queryClient = useQueryClient();
  // Do not fetch the profile on the sign-in screen, because nobody is signed in there.
  const isSignInScreen = usePathname() === '/setting/sign-in';
  const { data } = useQuery({ ...profileQuery, staleTime: Infinity, enabled: !isSignInScreen });

  // Read the ids at each render, because no event reports their changes. A sign-in always causes a
  // render, because it changes the profile.
  const userId = getUserId();
  const tascalId = getTascalId();
  const profile = useMemo(
    () => addProfileDefaults(data, userId, tascalId),
    [data, userId, tascalId],
  );
  const actions = useMemo(
    () => ({
      /** Resolves to the cached profile if fetching it fails. Never rejects. */
      refetch: () => refetchOrGetCachedProfile(queryClient),
      update: (changes: Partial<UserProfile>) => saveProfile(queryClient, changes),
    }),
    [queryClient],
  );

  return {
    ...actions,
    profile,
    /**
     * Whether the profile was loaded. Before that, `profile` contains only the stored ids and default
     * values.
     */
    isKnown: !!data,
    getLoginTypeFromSeverProfile: () => getLoginType(data),
  };
}
