import type { Locale } from '../../http/texts';
import { englishRoleTexts } from './en';
import * as found from './browsable';
import { indonesianCoreRoleTexts } from './id';
import { japaneseCoreRoleTexts } from './ja';
import { koreanCoreRoleTexts } from './ko';
import { seedRoles } from './role';
import { roleTags } from './tags';
import type { CoreRoleTexts, PublicRoleTexts, SeedRoleName } from './role';
import { traditionalChineseCoreRoleTexts } from './zhTW';

const roleTexts: Record<Locale, CoreRoleTexts & PublicRoleTexts> = {
  en: { ...englishRoleTexts, ...found.englishPublicRoleTexts },
  'zh-TW': { ...traditionalChineseCoreRoleTexts, ...found.traditionalChinesePublicRoleTexts },
  id: { ...indonesianCoreRoleTexts, ...found.indonesianPublicRoleTexts },
  ja: { ...japaneseCoreRoleTexts, ...found.japanesePublicRoleTexts },
  ko: { ...koreanCoreRoleTexts, ...found.koreanPublicRoleTexts },
};

const getImageAddress = (name: string) => `/storage/demo/${name}.jpg`;

/** Additional backgrounds. Every role also has a standard background. */
const additionalBackgrounds: Partial<Record<SeedRoleName, string[]>> = {
  noa: ['noa-scene-2', 'noa-scene-3'],
};

const createRoleFields = (person: SeedRoleName, locale: Locale) => ({
  ...seedRoles[person],
  ...roleTexts[locale][person],
  avatar: getImageAddress(person),
  backgroundImages: [`${person}-scene`, ...(additionalBackgrounds[person] ?? [])].map(
    getImageAddress,
  ),
  languageCode: locale,
  voiceFrequency: 'sometimes' as const,
});

/*
 * The roles that users are offered. Each role is either a first friend, published or a template.
 * Users own their first friends and may change them, so these roles are neither published nor
 * templates.
 */
const defaultRoleNames: SeedRoleName[] = ['noa', 'elias', 'mika', 'theo', 'kit'];
const publishedRoleNames: SeedRoleName[] = ['wren', 'tobi', 'marlow', 'selma', 'ada', 'iris'];
const roleTemplateNames: SeedRoleName[] = ['lena', 'oskar', 'vega', 'finn'];
const roleNamesNotListedAsPopular: SeedRoleName[] = ['wren', 'tobi'];

/** Initial chat settings of the roles. Roles that users create begin with the same values. */
const chatDefaults = {
  contextCount: 10,
  minReplies: 1,
  maxReplies: 5,
  enableSummary: true,
  summaryInterval: 50,
  stickersFrequency: 'sometimes',
  pokeFrequency: 'sometimes',
  allowActionDesc: true,
  allowTransfer: true,
} as const;

/** The roles of a new account. They post regularly, so that the feed does not stay empty. */
export const getDefaultRoles = (locale: Locale) =>
  defaultRoleNames.map((person) => ({
    ...chatDefaults,
    ...createRoleFields(person, locale),
    momentFrequency: 'always' as const,
  }));

const createRolesInEveryLanguage = (people: SeedRoleName[]) =>
  (Object.keys(roleTexts) as Locale[]).flatMap((locale) =>
    people.map((person) => ({
      person,
      id: `${person}-${locale.slice(0, 2)}`,
      fields: { ...createRoleFields(person, locale), tags: roleTags[locale][person] },
    })),
  );

/**
 * The published roles, in all languages. The app lists the most used roles first, and otherwise the
 * newest, so unused roles appear in reverse order.
 */
export const publishedRoles = createRolesInEveryLanguage(publishedRoleNames).map(
  ({ person, id, fields }) => ({
    id,
    fields: {
      ...fields,
      creationMode: 'PROFESSIONAL' as const,
      isPopular: !roleNamesNotListedAsPopular.includes(person),
    },
  }),
);

/**
 * Ready-made roles that are offered by the app itself, not by its users. The app calls them
 * templates.
 */
export const roleTemplates = createRolesInEveryLanguage(roleTemplateNames).map(
  ({ id, fields }) => ({
    id,
    fields: { ...fields, creationMode: 'BASIC' as const, creatorName: 'Ombrin' },
  }),
);
