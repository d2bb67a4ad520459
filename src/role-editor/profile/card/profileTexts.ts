import { splitIdentityTags } from '@/roles/profile';
import { FIELD_LABELS } from '../../rules/fields';
import type { RoleProfileData } from '../roleProfile';

export const trimText = (text?: string | null): string => text?.trim() ?? '';

const normalizeParagraphs = (body: string): string[] =>
  body
    .replace(/\r\n/g, '\n')
    .split(/\n+/)
    .map((paragraph) => paragraph.trim())
    .filter(Boolean);

/** Every line of a text is a paragraph of its own. */
export const withParagraphGaps = (body: string): string => normalizeParagraphs(body).join('\n\n');

const SECTIONS = {
  professional: ['intro', 'appearance', 'firstMeeting', 'creatorWords'],
  basic: ['intro', 'speakingStyle', 'commonExpressions', 'greeting'],
} as const;

type SectionKey = (typeof SECTIONS)[keyof typeof SECTIONS][number];

export interface ProfileSection {
  key: SectionKey;
  title: string;
  body: string;
}

const isProfessional = ({ mode }: RoleProfileData): boolean => mode === 'professional';

const filledSections = (profile: RoleProfileData) =>
  SECTIONS[isProfessional(profile) ? 'professional' : 'basic'].filter((key) =>
    trimText(profile[key]),
  );

export const buildSections = (
  profile: RoleProfileData,
  t: (key: string) => string,
): ProfileSection[] =>
  filledSections(profile).map((key) => ({
    key,
    title: t(FIELD_LABELS[key]),
    body: trimText(profile[key]),
  }));

/** Stands for the content of the body: when it changes, the body is measured anew. */
export const getSignature = (sections: ProfileSection[]): string =>
  sections.map(({ key, body }) => `${key}:${body}`).join('|');

export const hasProfileBody = (profile: RoleProfileData): boolean =>
  filledSections(profile).length > 0;

/** Only professional roles show who they are. */
export const getIdentityTags = (profile: RoleProfileData): string[] =>
  isProfessional(profile) ? splitIdentityTags(profile.identity) : [];

export const hasProfileTags = (profile: RoleProfileData): boolean =>
  profile.gender === 'male' ||
  profile.gender === 'female' ||
  [profile.age, profile.height, profile.birthday].some((text) => trimText(text)) ||
  getIdentityTags(profile).length > 0;
