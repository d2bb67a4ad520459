import { imeCompositionHandler } from './';

test.each([
  ['letters from an input method belong to an unfinished word', true, 'yizhixiao', true],
  ['a chosen word is finished, even if the browser is composing', true, '一只小', false],
  ['letters from a usual keyboard are finished', false, 'Maximilian', false],
])('in browsers, %s', (_, isComposing, letters, isUnfinished) => {
  expect(imeCompositionHandler.isWordUnfinished({ isComposing }, letters)).toBe(isUnfinished);
});
