import { act, renderHook } from '@testing-library/react-native';
import { atomStore, configAtom, DEFAULT_CHAT_CONFIG } from '@/core/state';
import { mockApi } from '@/session/testing';
import { usePreferenceForm } from './usePreferenceForm';

jest.mock('expo-router', () => ({
  router: {},
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.mock('@/ui/kit', () => ({
  ...jest.requireActual('@/ui/kit'),
  useAskBeforeDiscardingChanges: () => () => undefined,
}));

test('preferences that were loaded while the form is open are not overwritten', async () => {
  atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, waitTime: 3 });
  const sent: unknown[] = [];
  mockApi({
    'PUT /v1/ai/settings': (body) => {
      sent.push(JSON.parse(String(body)));
      return { status: 200 };
    },
  });
  const { result } = renderHook(() => usePreferenceForm());
  act(() => result.current.change({ backgroundInterval: 600 }));
  act(() => atomStore.set(configAtom, (config) => ({ ...config, waitTime: 7 })));
  await act(() => result.current.save());
  expect(sent).toEqual([expect.objectContaining({ backgroundInterval: 600, waitTime: 7 })]);
});
