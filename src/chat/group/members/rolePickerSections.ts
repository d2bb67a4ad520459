import { pinyin } from 'pinyin-pro';
import type { RoleSummary } from '@/model';

/**
 * The roles whose names begin with the same letter from A to Z. Chinese names are sorted by their
 * pinyin. The section "#" contains all other names.
 */
export interface RolePickerSection {
  title: string;
  data: RoleSummary[];
}

const SECTION_LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];
const OTHER_SECTION = '#';

/** Matches texts that begin with a Chinese character of the Basic Multilingual Plane. */
const STARTS_WITH_CHINESE =
  /^[\u2E80-\u2E99\u2E9B-\u2EF3\u2F00-\u2FD5\u3005\u3007\u3021-\u3029\u3038-\u303B\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFA6D\uFA70-\uFAD9]/;

const toPinyin = (text: string): string =>
  pinyin(text, { toneType: 'none', nonZh: 'consecutive', separator: '' }).replace(/\s/g, '');

const findSectionLetter = (text: string): string | undefined =>
  SECTION_LETTERS.find((letter) => letter === text.charAt(0).toUpperCase());

/**
 * Returns the section of the list in which a name appears (its first letter, or "#"), and the text
 * by which the name is sorted there.
 */
export function getNameSortInfo(name = ''): { sectionKey: string; sortValue: string } {
  const trimmed = name.trim();
  const letter = findSectionLetter(trimmed);
  if (letter) return { sectionKey: letter, sortValue: trimmed };
  const pinyinLetter = STARTS_WITH_CHINESE.test(trimmed)
    ? findSectionLetter(toPinyin(trimmed.charAt(0)))
    : undefined;
  return pinyinLetter
    ? { sectionKey: pinyinLetter, sortValue: toPinyin(trimmed) || trimmed }
    : { sectionKey: OTHER_SECTION, sortValue: trimmed };
}

/**
 * Compares texts by their character codes, not by the rules of a language. So the order of the
 * roles is the same in all languages of the app.
 */
const compareCodeUnits = (a: string, b: string): number => (a < b ? -1 : Number(a > b));

/** Groups roles into sections by the first letter of their names. "#" is the last one. */
export function groupRolesByFirstLetter(roles: readonly RoleSummary[]): RolePickerSection[] {
  const rows = roles
    .map((role) => {
      const { sectionKey, sortValue } = getNameSortInfo(role.name);
      return { role, sectionKey, sortValue: sortValue.toUpperCase() };
    })
    .sort((one, other) => compareCodeUnits(one.sortValue, other.sortValue));
  return [...SECTION_LETTERS, OTHER_SECTION]
    .map((title) => ({
      title,
      data: rows.filter(({ sectionKey }) => sectionKey === title).map(({ role }) => role),
    }))
    .filter(({ data }) => data.length > 0);
}
