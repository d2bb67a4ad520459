import { cutText } from './cutText';
import { buildSections, hasProfileBody, hasProfileTags, withParagraphGaps } from './profileTexts';

it('takes every line for a paragraph', () => {
  expect(withParagraphGaps('one\r\n\r\n \n  two\nthree ')).toBe('one\n\ntwo\n\nthree');
});

it('shows the texts of its mode only, and none that are blank', () => {
  const texts = { intro: ' Hi ', appearance: 'tall', greeting: 'Hey', firstMeeting: ' \n' };
  const keysOf = (mode?: 'basic' | 'professional') =>
    buildSections({ ...texts, mode }, (key) => key).map(({ key }) => key);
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

it.each([
  [['a', 'b'], ''],
  [['a', 'b ', 'c'], 'a\nb'],
  [['a\n', ' \n', 'c'], 'a'],
  [['', '', 'c'], ''],
])('of the lines %j, two at most, stays "%s"', (lines, cut) => expect(cutText(lines, 2)).toBe(cut));
