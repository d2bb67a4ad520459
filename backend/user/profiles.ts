import { z } from 'zod';
import type { BackendProfile } from '@/core/profile/convertProfile';
import type { BackendContext } from '../context';
import { addServerOrigin, stripServerOrigin } from '../files/fileUrls';

/** The fields that users can change. */
export const profileSchema = z
  .object({
    nickname: z.string().max(100),
    tagline: z.string().max(500),
    languageCode: z.string().max(10),
    avatar: z.string().max(1000),
    gender: z.enum(['male', 'female', 'other']),
    birthday: z.string().regex(/^\d{4}-\d{2}-\d{2}$/),
  })
  .partial();

type ProfileFields = z.infer<typeof profileSchema>;

interface UserRow {
  id: string;
  email: string | null;
  phone: string | null;
  google_id: string | null;
  apple_id: string | null;
  profile: string;
  created_at: number;
}

export function readProfile(
  { db }: BackendContext,
  origin: string,
  userId: string,
): BackendProfile {
  const user = db.prepare('SELECT * FROM users WHERE id = ?').get(userId) as UserRow;
  const profile = JSON.parse(user.profile) as ProfileFields & { isBetaUser?: boolean };
  const { isBetaUser = false } = profile;
  return {
    ...profile,
    avatar: addServerOrigin(origin, profile.avatar),
    uid: user.id,
    createdAt: new Date(user.created_at).toISOString(),
    isBetaUser,
    permissionDetails: { allowDangerousEdit: isBetaUser },
    email: user.email ?? undefined,
    phoneNumber: user.phone ?? undefined,
    googleId: user.google_id ?? undefined,
    appleId: user.apple_id ?? undefined,
  };
}

export function updateProfile(
  { db }: BackendContext,
  origin: string,
  userId: string,
  changes: ProfileFields,
): void {
  const fields = { ...changes };
  if (changes.avatar) fields.avatar = stripServerOrigin(origin, changes.avatar);
  db.prepare('UPDATE users SET profile = json_patch(profile, ?) WHERE id = ?').run(
    JSON.stringify(fields),
    userId,
  );
}

export function enableBetaFeatures({ db }: BackendContext, email: string): void {
  db.prepare(
    `UPDATE users SET profile = json_set(profile, '$.isBetaUser', json('true')) WHERE email = ?`,
  ).run(email);
}
