import type { Locale } from '../../http/texts';
import { english } from './en';
import { indonesian } from './id';
import { japanese } from './ja';
import { korean } from './ko';
import { people } from './role';
import { tags } from './tags';
import type { Person, RoleTexts } from './role';
import { traditionalChinese } from './zhTW';

const texts: Record<Locale, RoleTexts> = {
  en: english,
  'zh-TW': traditionalChinese,
  id: indonesian,
  ja: japanese,
  ko: korean,
};

const picture = (name: string) => `/storage/demo/${name}.jpg`;

/** Where else somebody can be seen, beside the scene that all of them have. */
const furtherScenes: Partial<Record<Person, string[]>> = { noa: ['noa-scene-2', 'noa-scene-3'] };

const toFields = (person: Person, locale: Locale) => ({
  ...people[person],
  ...texts[locale][person],
  avatar: picture(person),
  backgroundImages: [`${person}-scene`, ...(furtherScenes[person] ?? [])].map(picture),
  languageCode: locale,
  voiceFrequency: 'sometimes' as const,
});

const firstFriends: Person[] = ['noa', 'elias', 'mika', 'theo', 'kit'];

/** The roles that a new account begins with. */
export const rolesFor = (locale: Locale) => firstFriends.map((person) => toFields(person, locale));

/** Everybody in every language, for all to find; who comes last stands first in the list. */
export const publishedRoles = (Object.keys(texts) as Locale[]).flatMap((locale) =>
  (Object.keys(people) as Person[]).map((person) => ({
    id: `${person}-${locale.slice(0, 2)}`,
    fields: {
      ...toFields(person, locale),
      creationMode: 'PROFESSIONAL' as const,
      tags: tags[locale][person],
      isPopular: person !== 'theo' && person !== 'wren',
    },
  })),
);
