import type { UserProfile } from '@/model';

const appIcon: number = require('../../../assets/images/icon.png');

/**
 * Fills in missing fields of the profile. `tascalId` is the user's id in Tascal, another app whose
 * accounts can be linked to accounts of this app.
 */
export const addProfileDefaults = (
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
