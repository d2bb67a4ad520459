import type { UserProfile } from '@/model';
import { toBackendLanguageCode, toFrontendLanguageCode } from '../i18n';

/** The profile with the backend's field names. */
export interface BackendProfile extends Omit<UserProfile, 'id' | 'name' | 'status'> {
  uid: string;
  nickname?: string | null;
  tagline?: string | null;
}

export function toFrontend(profile: BackendProfile): UserProfile {
  const { uid, nickname, tagline, languageCode, ...rest } = profile;
  return {
    ...rest,
    id: uid,
    name: nickname?.trim() ?? '',
    status: tagline ?? '',
    languageCode: languageCode && toFrontendLanguageCode(languageCode),
  };
}

/**
 * Converts profile fields for a request. Leaves out missing fields, so that they do not change on
 * the server.
 */
export function toBackend(profile: Partial<UserProfile>): Partial<BackendProfile> {
  const { name, status, languageCode, ...rest } = profile;
  return {
    ...rest,
    nickname: name,
    tagline: status,
    languageCode: languageCode && toBackendLanguageCode(languageCode),
  };
}
