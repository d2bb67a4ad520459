/*
 * Checks how profile texts are split into paragraphs, filtered by mode and shortened, including
 * values that contain only whitespace.
 */
import {
  buildSections,
  hasProfileBody,
  hasProfileTags,
  shortenText,
  withParagraphGaps,
} from './profileTexts';

it('separates all lines as paragraphs', () => {
  expect(withParagraphGaps('one\r\n\r\n \n  two\nthree ')).toBe('one\n\ntwo\n\nthree');
});

it("shows only the texts of the role's mode, and no empty ones", () => {
  const texts = { intro: ' Hi ', appearance: 'tall', greeting: 'Hey', firstMeeting: ' \n' };
  const keysOf = (mode?: 'basic' | 'professional') =>
    buildSections({ ...texts, mode }, (key) => key).map(({ key }) => key);
  // `firstMeeting` is only whitespace and is left out, while `greeting` belongs to the basic mode,
  // which also applies when the mode is missing.
  expect(keysOf('professional')).toEqual(['intro', 'appearance']);
  expect(keysOf()).toEqual(['intro', 'greeting']);
  expect(hasProfileBody({ mode: 'basic', appearance: 'tall' })).toBe(false);
});

it.each([
  [{ gender: 'female' as const }, true],
  [{ gender: 'other' as const }, false],
  [{ birthday: 'whenever' }, true],
  [{ identity: 'poet' }, false],
  [{ identity: 'poet', mode: 'professional' as const }, true],
  [{ identity: ' / ', mode: 'professional' as const, age: ' ' }, false],
])('%o has tags: %s', (profile, has) => expect(hasProfileTags(profile)).toBe(has));

// The limit is two lines. Two lines already fit, so the result is empty, while in the third case
// the blank second line is dropped and only 'a' remains.
it.each([
  [['a', 'b'], ''],
  [['a', 'b ', 'c'], 'a\nb'],
  [['a\n', ' \n', 'c'], 'a'],
  [['', '', 'c'], ''],
])('shortens %j to two lines: "%s"', (lines, cut) => expect(shortenText(lines, 2)).toBe(cut));
