import { act, renderHook } from '@testing-library/react-native';
import { checkText } from '@/core/moderation';
import { isConnected } from '@/platform/network';
import { useModeratedSend } from './useModeratedSend';

jest.mock('@/core/moderation', () => ({ checkText: jest.fn() }));
jest.mock('@/platform/network', () => ({ isConnected: jest.fn() }));

const submit = jest.fn((content: string) => `id of ${content}`);
beforeEach(() => {
  submit.mockClear();
  jest.mocked(isConnected).mockResolvedValue(true);
});

/** Answers the checks when the test says so. */
function holdChecks() {
  const checks = new Map<string, { approve: (isApproved: boolean) => void; fail: () => void }>();
  jest.mocked(checkText).mockImplementation(
    (text) =>
      new Promise((resolve, reject) => {
        checks.set(text, {
          approve: (isApproved) => resolve({ isApproved, hint: [] }),
          fail: () => reject(new Error('no answer')),
        });
      }),
  );
  return (text: string) => checks.get(text)!;
}

test('words show at once and are handed on in their order', async () => {
  const check = holdChecks();
  const { result } = renderHook(() => useModeratedSend(submit));
  const shown = () => result.current.outgoing.map(({ content }) => content);

  await act(async () => {
    void result.current.send('one', 5);
    void result.current.send('two', 5);
  });
  expect(shown()).toEqual(['one', 'two']);

  await act(async () => check('two').approve(true));
  expect(submit).not.toHaveBeenCalled();
  await act(async () => check('one').approve(true));
  expect(submit.mock.calls).toEqual([
    ['one', 5],
    ['two', 5],
  ]);
  expect(shown()).toEqual([]);
});

test.each(['refused', 'failed'])('a text whose check is %s is not sent', async (outcome) => {
  const check = holdChecks();
  const { result } = renderHook(() => useModeratedSend(submit));
  let sent: Promise<boolean> | undefined;
  await act(async () => {
    sent = result.current.send('words');
  });
  await act(async () =>
    outcome === 'failed' ? check('words').fail() : check('words').approve(false),
  );
  expect(await sent).toBe(false);
  expect(submit).not.toHaveBeenCalled();
  expect(result.current.outgoing).toEqual([]);
});

test('without a network the message is kept', async () => {
  jest.mocked(isConnected).mockResolvedValue(false);
  jest.mocked(checkText).mockRejectedValue(new Error('no network'));
  const { result } = renderHook(() => useModeratedSend(submit));
  await act(async () => expect(await result.current.send('words')).toBe(true));
});
