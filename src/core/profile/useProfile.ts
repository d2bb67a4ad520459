import { useQuery } from '@tanstack/react-query';
import { usePathname } from 'expo-router';
import { useMemo } from 'react';
import { LoginType, type UserProfile } from '@/model';
import { addProfileDefaults } from './addProfileDefaults';
import { profileQuery } from './profileQuery';
import { refetchProfile, saveProfile } from './saveProfile';
import { getTascalId, getUserId } from './storedIds';

/** Returns the sign-in method that the account uses. Undefined if the profile is not loaded. */
function getLoginType(profile: UserProfile | undefined): LoginType | undefined {
  if (!profile?.id) return undefined;
  if (profile.appleId) return LoginType.APPLE;
  if (profile.googleId) return LoginType.GOOGLE;
  if (profile.phoneNumber) return LoginType.PHONE;
  if (profile.email) return LoginType.EMAIL;
  return undefined;
}

/** Returns the profile of the signed-in user, which is fetched once for all screens. */
export function useProfile() {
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

  return {
    /** Until the profile is loaded, contains only the stored ids and default values. */
    profile,
    isLoaded: !!data,
    refetch: refetchProfile,
    update: saveProfile,
    getLoginTypeFromSeverProfile: () => getLoginType(data),
  };
}
