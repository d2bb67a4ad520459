import { completeMention, isAddingDuplicateMention, shouldSuggestMention } from './mentions';

test.each([
  ['@', '@Noa '],
  ['hi @N', 'hi @Noa '],
  ['hi\n@N', 'hi\n@Noa '],
  ['$& @', '$& @Noa '],
  ['mail me: a@b', undefined],
  ['@N o', undefined],
  ['dear @Noa, @', undefined],
])('completes %j to %j', (text, finished) => {
  expect(shouldSuggestMention(text, 'Noa')).toBe(finished !== undefined);
  if (finished !== undefined) expect(completeMention(text, 'Noa')).toBe(finished);
});

test.each([
  ['another "@" behind the name', 'hi @Noa ', 'hi @Noa @', true],
  ['another "@" before the name', 'hi @Noa ', '@hi @Noa ', true],
  ['a word beside an address', 'a@b.de @Noa ', 'a@b.de @Noa x', false],
  ['a name that is deleted', 'hi @Noa', 'hi @No', false],
  ['an "@" without the name', 'a@b.de ', 'a@b.de @', false],
])('%s is rejected or not', (_, before, after, refused) => {
  expect(isAddingDuplicateMention(before, after, 'Noa')).toBe(refused);
});
