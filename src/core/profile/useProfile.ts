import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query';
import { usePathname } from 'expo-router';
import { useCallback, useEffect, useMemo } from 'react';
import { LoginType, type UserProfile } from '@/model';
import { sensorTrack } from '../analytics';
import { QUIETLY } from '../api';
import { setSentryUser } from '../diagnostics';
import { queryKeys } from '../query';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { getProfile, updateProfile } from './profileApi';
import { getTascalId, getUserId } from './storedIds';

const appIcon: number = require('../../../assets/images/icon.png');

let introducedId = '';

/** The next profile that arrives belongs to a new sign-in. */
export function resetProfileLoaded(): void {
  introducedId = '';
}

/**
 * Once for each sign-in, however many screens show the profile. A screen that opens in the middle
 * of a sign-out still introduces the former user, which must not keep the next one out.
 */
function introduceUser(id: string): void {
  if (id === introducedId) return;
  introducedId = id;
  SyncStorage.note(STORAGE_KEYS.USER_ID, id);
  sensorTrack.loginSensors(id);
  void setSentryUser(id);
  sensorTrack.startView(true);
}

const withFallbacks = (profile: UserProfile | undefined, userId = ''): UserProfile => ({
  name: '',
  status: '',
  ...profile,
  id: profile?.id || userId,
  avatar: profile?.avatar || appIcon,
});

/** The kind of sign-in that the account can use again. */
function getLoginType(profile?: UserProfile): LoginType | undefined {
  if (!profile?.id) return undefined;
  if (profile.appleId) return LoginType.APPLE;
  if (profile.googleId) return LoginType.GOOGLE;
  if (profile.phoneNumber) return LoginType.PHONE;
  if (profile.email) return LoginType.EMAIL;
  return undefined;
}

const PROFILE = queryOptions({ queryKey: [queryKeys.profile], queryFn: () => getProfile() });

/** The signed-in user's profile, one copy for all screens. */
export function useProfile() {
  const cache = useQueryClient();
  const isSignedOut = usePathname() === '/setting/sign-in';
  const { data } = useQuery({ ...PROFILE, staleTime: Infinity, enabled: !isSignedOut });

  const userId = getUserId();
  const tascalId = getTascalId();
  const profile = useMemo(
    () => ({ ...withFallbacks(data, userId), uid2: data?.uid2 || tascalId || '' }),
    [data, userId, tascalId],
  );

  const { id, uid2 } = data ?? {};
  useEffect(() => {
    if (id) introduceUser(id);
  }, [id]);
  useEffect(() => {
    if (uid2 && uid2 !== getTascalId()) SyncStorage.note(STORAGE_KEYS.TASCAL_ID, uid2);
  }, [uid2]);

  /** Answers what is known when nothing new arrives; it never rejects. */
  const refetch = useCallback(async (): Promise<UserProfile> => {
    // An answer that is on its way may be older than what the caller has just saved.
    await cache.cancelQueries({ queryKey: PROFILE.queryKey });
    const fresh = await cache
      .fetchQuery({ ...PROFILE, queryFn: () => getProfile(QUIETLY) })
      .catch(() => undefined);
    return withFallbacks(fresh ?? cache.getQueryData(PROFILE.queryKey), getUserId());
  }, [cache]);

  const update = useCallback(
    async (changes: Partial<UserProfile>): Promise<UserProfile> => {
      const owner = getUserId();
      await updateProfile(changes);
      // They are saved, whether or not the profile can be read again.
      cache.setQueryData(PROFILE.queryKey, (known) =>
        known && known.id === owner ? { ...known, ...changes } : known,
      );
      return refetch();
    },
    [cache, refetch],
  );

  return {
    profile,
    /** Until then an empty name may be one that was not read yet. */
    isKnown: !!data,
    refetch,
    update,
    getLoginTypeFromSeverProfile: () => getLoginType(data),
  };
}
