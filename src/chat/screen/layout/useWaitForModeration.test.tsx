import { renderHook } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import { useWaitForModeration } from './useWaitForModeration';

let mockFinishModeration: () => void;
jest.mock('../../session/sending/textModeration', () => ({
  waitForModeration: () => new Promise<void>((resolve) => (mockFinishModeration = resolve)),
}));

const text: LocalMessage = {
  id: 'm',
  role: 'user',
  content: 'Happy New Year',
  createdAt: 1,
  syncStatus: 'local',
};

test.each([
  ['has passed moderation', [{ ...text, syncStatus: 'pending' as const }], true],
  ['was refused', [], false],
  ['could not be checked', [text], false],
])('resolves to whether a text has passed, if it %s', async (_, messages, hasPassed) => {
  const { result, rerender } = renderHook(
    (shown: LocalMessage[]) => useWaitForModeration('chat', shown),
    { initialProps: [text] },
  );
  const verdict = result.current('m');
  rerender(messages);
  mockFinishModeration();
  expect(await verdict).toBe(hasPassed);
});
