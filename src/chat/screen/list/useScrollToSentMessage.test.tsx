/*
 * Checks that only a message the user has just sent from this device scrolls the list to its end.
 */
import { renderHook } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import { useScrollToSentMessage } from './useScrollToSentMessage';

const old: LocalMessage = { id: 'old', role: 'user', content: 'Hi', createdAt: 1 };
/**
 * `Infinity` is later than any time at which the chat can be opened, so this message always counts
 * as new.
 */
const sent: LocalMessage = { ...old, id: 'sent', createdAt: Infinity, syncStatus: 'pending' };

test.each<[number, string, LocalMessage]>([
  [1, 'the user sends a message', sent],
  [0, 'the role replies', { ...sent, role: 'assistant' }],
  [0, 'a message arrives from another device', { ...sent, syncStatus: 'synced' }],
  [
    0,
    'scrolling down loads an older message that could not be uploaded',
    { ...sent, createdAt: 2, syncStatus: 'failed' },
  ],
])('the list scrolls to its end %i times when %s', (scrolls, _, newest) => {
  const scrollToEnd = jest.fn();
  const { rerender } = renderHook(
    (message: LocalMessage) => useScrollToSentMessage(message, scrollToEnd),
    { initialProps: old },
  );
  rerender(newest);
  // A copy with the same id stands for an update of the message, which must not scroll again.
  rerender({ ...newest });
  expect(scrollToEnd).toHaveBeenCalledTimes(scrolls);
});
