import { splitIdentityTags } from '@/roles/profile';
import { ROLE_FIELD_LABELS } from '../../rules/fields';
import type { RoleProfileData } from '../roleProfile';

export const trimText = (text?: string | null): string => text?.trim() ?? '';

const normalizeParagraphs = (body: string): string[] =>
  body
    .replace(/\r\n/g, '\n')
    .split(/\n+/)
    .map((paragraph) => paragraph.trim())
    .filter(Boolean);

/** Adds an empty line between paragraphs. Each line of the text counts as a paragraph. */
export const withParagraphGaps = (body: string): string => normalizeParagraphs(body).join('\n\n');

/**
 * Returns the first `maxLines` lines, without empty lines at the end. Returns an empty string if
 * the whole text fits, because no shortened text is needed then.
 */
export function shortenText(lines: string[], maxLines: number): string {
  if (lines.length <= maxLines) return '';
  const keptLines = lines.slice(0, maxLines).map((line) => line.replace(/\r?\n$/, ''));
  while (keptLines.length > 0 && !keptLines.at(-1)?.trim()) keptLines.pop();
  return keptLines.join('\n').trimEnd();
}

const PROFILE_SECTIONS = {
  professional: ['intro', 'appearance', 'firstMeeting', 'creatorWords'],
  basic: ['intro', 'speakingStyle', 'commonExpressions', 'greeting'],
} as const;

type ProfileSectionKey = (typeof PROFILE_SECTIONS)[keyof typeof PROFILE_SECTIONS][number];

export interface ProfileSection {
  key: ProfileSectionKey;
  title: string;
  body: string;
}

const wasRoleMadeInProMode = ({ mode }: RoleProfileData): boolean => mode === 'professional';

const findFilledSections = (profile: RoleProfileData) =>
  PROFILE_SECTIONS[wasRoleMadeInProMode(profile) ? 'professional' : 'basic'].filter((key) =>
    trimText(profile[key]),
  );

export const buildSections = (
  profile: RoleProfileData,
  t: (key: string) => string,
): ProfileSection[] =>
  findFilledSections(profile).map((key) => ({
    key,
    title: t(ROLE_FIELD_LABELS[key]),
    body: trimText(profile[key]),
  }));

/** Returns a key that changes whenever the texts change, so that the card measures them again. */
export const joinProfileTextsForComparison = (sections: ProfileSection[]): string =>
  sections.map(({ key, body }) => `${key}:${body}`).join('|');

export const hasProfileBody = (profile: RoleProfileData): boolean =>
  findFilledSections(profile).length > 0;

/**
 * Splits the role's identity into its parts, for example "student, painter" into "student" and
 * "painter". Returns an empty list for roles from the basic editor, because these roles have no
 * identity.
 */
export const getRoleOccupations = (profile: RoleProfileData): string[] =>
  wasRoleMadeInProMode(profile) ? splitIdentityTags(profile.identity) : [];

export const hasProfileTags = (profile: RoleProfileData): boolean =>
  profile.gender === 'male' ||
  profile.gender === 'female' ||
  [profile.age, profile.height, profile.birthday].some((text) => trimText(text)) ||
  getRoleOccupations(profile).length > 0;
