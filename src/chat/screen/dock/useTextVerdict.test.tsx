import { renderHook } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import { useTextVerdict } from './useTextVerdict';

let mockSettle: () => void;
jest.mock('../../session/sending/textChecks', () => ({
  whenChecked: () => new Promise<void>((resolve) => (mockSettle = resolve)),
}));

const text: LocalMessage = {
  id: 'm',
  role: 'user',
  content: 'Happy New Year',
  createdAt: 1,
  syncStatus: 'local',
};

test.each([
  ['passed', [{ ...text, syncStatus: 'pending' as const }], true],
  ['been refused', [], false],
  ['found nobody who could be asked', [text], false],
])('once a text has %s, the chat knows', async (_, messages, hasPassed) => {
  const { result, rerender } = renderHook(
    (shown: LocalMessage[]) => useTextVerdict('chat', shown),
    { initialProps: [text] },
  );
  const verdict = result.current('m');
  rerender(messages);
  mockSettle();
  expect(await verdict).toBe(hasPassed);
});
