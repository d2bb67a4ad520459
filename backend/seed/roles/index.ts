import type { Locale } from '../../http/texts';
import { english } from './en';
import * as found from './browsable';
import { indonesian } from './id';
import { japanese } from './ja';
import { korean } from './ko';
import { people } from './role';
import { tags } from './tags';
import type { BrowsableRoleTexts, Person, RoleTexts } from './role';
import { traditionalChinese } from './zhTW';

const texts: Record<Locale, RoleTexts & BrowsableRoleTexts> = {
  en: { ...english, ...found.english },
  'zh-TW': { ...traditionalChinese, ...found.traditionalChinese },
  id: { ...indonesian, ...found.indonesian },
  ja: { ...japanese, ...found.japanese },
  ko: { ...korean, ...found.korean },
};

const getImageAddress = (name: string) => `/storage/demo/${name}.jpg`;

/** Additional backgrounds. Every role has at least one. */
const additionalScenes: Partial<Record<Person, string[]>> = { noa: ['noa-scene-2', 'noa-scene-3'] };

const toFields = (person: Person, locale: Locale) => ({
  ...people[person],
  ...texts[locale][person],
  avatar: getImageAddress(person),
  backgroundImages: [`${person}-scene`, ...(additionalScenes[person] ?? [])].map(getImageAddress),
  languageCode: locale,
  voiceFrequency: 'sometimes' as const,
});

/*
 * No role is offered twice. The first friends belong to the user, who may change them, so they are
 * neither published nor templates.
 */
const firstFriends: Person[] = ['noa', 'elias', 'mika', 'theo', 'kit'];
const published: Person[] = ['wren', 'tobi', 'marlow', 'selma', 'ada', 'iris'];
const templates: Person[] = ['lena', 'oskar', 'vega', 'finn'];
const unpopular: Person[] = ['wren', 'tobi'];

/**
 * Chat settings that a role has until the user changes them. Roles that users create begin with the
 * same values.
 */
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

/**
 * The roles that a new account begins with. They post regularly, because the feed would otherwise
 * stay empty.
 */
export const getFirstRoles = (locale: Locale) =>
  firstFriends.map((person) => ({
    ...chatDefaults,
    ...toFields(person, locale),
    momentFrequency: 'always' as const,
  }));

const inEveryLanguage = (people: Person[]) =>
  (Object.keys(texts) as Locale[]).flatMap((locale) =>
    people.map((person) => ({
      person,
      id: `${person}-${locale.slice(0, 2)}`,
      fields: { ...toFields(person, locale), tags: tags[locale][person] },
    })),
  );

/** Roles that creators have published. The last one appears first in the list. */
export const publishedRoles = inEveryLanguage(published).map(({ person, id, fields }) => ({
  id,
  fields: {
    ...fields,
    creationMode: 'PROFESSIONAL' as const,
    isPopular: !unpopular.includes(person),
  },
}));

/** Ready-made roles that the app itself offers. */
export const templateRoles = inEveryLanguage(templates).map(({ id, fields }) => ({
  id,
  fields: { ...fields, creationMode: 'BASIC' as const, creatorName: 'Ombrin' },
}));
