import { speak } from './speak';
import type { GroupRoundMessage } from './types';

const say = (sentence: string): GroupRoundMessage => ({
  ...{ sequence: 0, senderId: 'mia', senderName: 'Mia' },
  sentence,
});

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(Math, 'random').mockReturnValue(0);
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('messages appear one by one, after a longer pause if another member speaks', async () => {
  const shown: string[] = [];
  const round = new AbortController();
  const turns = [
    [say('one'), say('two')],
    [say('three'), say('four')],
  ];
  const speaking = speak(turns, round.signal, ({ sentence }) => void shown.push(sentence));
  await jest.advanceTimersByTimeAsync(599);
  expect(shown).toEqual(['one']);
  await jest.advanceTimersByTimeAsync(1);
  expect(shown).toEqual(['one', 'two']);
  await jest.advanceTimersByTimeAsync(799);
  expect(shown).toHaveLength(2);
  await jest.advanceTimersByTimeAsync(1);
  expect(shown).toEqual(['one', 'two', 'three']);

  round.abort();
  await expect(speaking).rejects.toThrow();
  await jest.advanceTimersByTimeAsync(10_000);
  expect(shown).toHaveLength(3);
});
