import { act, renderHook } from '@testing-library/react-native';
import { atomStore, configAtom, DEFAULT_CHAT_CONFIG } from '@/core/state';
import { mockApi } from '@/session/testing';
import { usePreferenceForm } from './usePreferenceForm';

jest.mock('expo-router', () => ({
  router: {},
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.mock('@/ui/kit/navigation/useLeaveGuard', () => ({ useLeaveGuard: () => () => undefined }));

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

test('after a failed upload, the form follows newer preferences again', async () => {
  atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, waitTime: 3 });
  mockApi({ 'PUT /v1/ai/settings': { status: 0 } });
  const { result } = renderHook(() => usePreferenceForm());
  act(() => result.current.change({ waitTime: 5 }));
  await act(() => result.current.save());
  expect(result.current.preferences.waitTime).toBe(5);
  act(() => atomStore.set(configAtom, (config) => ({ ...config, waitTime: 7 })));
  expect(result.current.preferences.waitTime).toBe(7);
});
