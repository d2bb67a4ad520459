import { typing } from '.';

test.each([
  ['letters of an input method', true, 'yizhixiao', true],
  ['the word that was chosen, of which a browser says the same', true, '一只小', false],
  ['letters of any other keyboard', false, 'Maximilian', false],
])('a browser writes %s', (_, isComposing, letters, isMaking) => {
  expect(typing.isMakingWord({ isComposing }, letters)).toBe(isMaking);
});
