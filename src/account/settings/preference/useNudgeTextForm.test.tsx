import { act, renderHook } from '@testing-library/react-native';
import { atomStore, configAtom, DEFAULT_CHAT_CONFIG } from '@/core/state';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { useNudgeTextForm } from './useNudgeTextForm';

jest.mock('expo-router', () => ({
  router: {},
  useNavigation: () => ({ isFocused: () => true }),
}));

test('a typed text that is not used does not count as a change', () => {
  atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, tapSuffixMode: 'auto' });
  const { result } = renderHook(() => useNudgeTextForm(jest.fn()));
  act(() => result.current.choose('custom'));
  act(() => result.current.setText('hello'));
  expect(result.current.canSave).toBe(true);
  act(() => result.current.choose('auto'));
  expect(result.current.canSave).toBe(false);
});

const CHECK = 'POST /v1/ai/text/check';
const SAVE = 'PUT /v1/ai/settings';
const approved = { [CHECK]: { body: { isApproved: true } } };

test.each([
  ['of 20 characters', 'custom', ` ${'x'.repeat(20)} `, approved, [CHECK, SAVE], 'x'.repeat(20)],
  ['of 21 characters', 'custom', 'x'.repeat(21), approved, [], undefined],
  ['that is empty', 'custom', '  ', approved, [SAVE], ''],
  ['with a sensitive word', 'custom', 'no', { [CHECK]: { body: {} } }, [CHECK], undefined],
  ['that the AI writes', 'auto', 'typed before', approved, [SAVE], undefined],
  [
    'that the server cannot store',
    'custom',
    'x',
    { ...approved, [SAVE]: { status: 503 } },
    [CHECK, SAVE],
    'x',
  ],
] as const)(
  'saves or rejects a suffix %s',
  async (_, mode, text, answers, expectedCalls, stored) => {
    atomStore.set(configAtom, {
      ...DEFAULT_CHAT_CONFIG,
      tapSuffixMode: 'custom',
      tapSuffixText: 'old',
    });
    const calls = mockApi(answers);
    const onSaved = jest.fn();
    const { result } = renderHook(() => useNudgeTextForm(onSaved));
    expect(result.current.canSave).toBe(false);
    act(() => result.current.choose(mode));
    act(() => result.current.setText(text));
    jest.mocked(toast.error).mockClear();
    await act(() => result.current.save());

    expect(calls).toEqual(expectedCalls);
    const isRefused = !calls.includes(SAVE);
    expect(atomStore.get(configAtom).tapSuffixText).toBe(isRefused ? 'old' : stored);
    const isSaved = jest.mocked(toast.error).mock.calls.length === 0;
    expect(onSaved).toHaveBeenCalledTimes(isSaved ? 1 : 0);
    expect(isSaved).toBe(!isRefused && answers === approved);
    // If anything could not be saved, the user must be able to save again.
    expect(isSaved || result.current.canSave).toBe(true);
  },
);
