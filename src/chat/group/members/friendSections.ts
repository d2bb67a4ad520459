import { pinyin } from 'pinyin-pro';
import type { PickedRole } from '@/model';

/** Those whose names begin with one letter, "#" for all other names. */
export interface FriendSection {
  title: string;
  data: PickedRole[];
}

const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];
const OTHERS = '#';

/** The Chinese characters of the basic plane. */
const HAN =
  /^[\u2E80-\u2E99\u2E9B-\u2EF3\u2F00-\u2FD5\u3005\u3007\u3021-\u3029\u3038-\u303B\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFA6D\uFA70-\uFAD9]/;

const toPinyin = (text: string): string =>
  pinyin(text, { toneType: 'none', nonZh: 'consecutive', separator: '' }).replace(/\s/g, '');

const findLetter = (text: string): string | undefined =>
  LETTERS.find((letter) => letter === text.charAt(0).toUpperCase());

/** Under which letter a name stands, and by what it is sorted there. */
export function getNameSortInfo(name = ''): { sectionKey: string; sortValue: string } {
  const trimmed = name.trim();
  const letter = findLetter(trimmed);
  if (letter) return { sectionKey: letter, sortValue: trimmed };
  const spoken = HAN.test(trimmed) ? findLetter(toPinyin(trimmed.charAt(0))) : undefined;
  return spoken
    ? { sectionKey: spoken, sortValue: toPinyin(trimmed) || trimmed }
    : { sectionKey: OTHERS, sortValue: trimmed };
}

/** By code units, whatever the language of the app. */
const compare = (a: string, b: string): number => (a < b ? -1 : Number(a > b));

/** The letters in their order, and the others last. */
export function toFriendSections(friends: readonly PickedRole[]): FriendSection[] {
  const rows = friends
    .map((friend) => {
      const { sectionKey, sortValue } = getNameSortInfo(friend.name);
      return { friend, sectionKey, sortValue: sortValue.toUpperCase() };
    })
    .sort((one, other) => compare(one.sortValue, other.sortValue));
  return [...LETTERS, OTHERS]
    .map((title) => ({
      title,
      data: rows.filter(({ sectionKey }) => sectionKey === title).map(({ friend }) => friend),
    }))
    .filter(({ data }) => data.length > 0);
}
