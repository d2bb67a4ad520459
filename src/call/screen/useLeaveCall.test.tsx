import { act, renderHook } from '@testing-library/react-native';
import { StrictMode } from 'react';
import type { VoiceCall } from '../run';
import { useLeaveCall } from './useLeaveCall';

jest.mock('expo-router', () => ({
  useNavigation: () => ({ addListener: () => () => undefined, isFocused: () => false }),
}));
jest.mock('@/ui/kit', () => ({ goBackOrToTabs: jest.fn() }));

test('a call continues when strict mode mounts its screen twice, and ends once', async () => {
  const hangup = jest.fn(async () => ({ duration: 1 }));
  const addCallRecord = jest.fn();
  const call = { hangup } as Partial<VoiceCall> as VoiceCall;
  const { result, unmount } = renderHook(
    () => useLeaveCall({ call, needsRecord: true, addCallRecord }),
    { wrapper: StrictMode },
  );
  await act(async () => {});
  expect(hangup).not.toHaveBeenCalled();

  expect(result.current()).toBe(true);
  expect(result.current()).toBe(false);
  unmount();
  await act(async () => {});
  expect(hangup).toHaveBeenCalledTimes(1);
  expect(addCallRecord).toHaveBeenCalledTimes(1);
});
