import { act, renderHook } from '@testing-library/react-native';
import { StrictMode } from 'react';
import { goBackOrToTabs } from '@/ui/kit';
import type { VoiceCall } from '../run';
import { useLeaveCall } from './useLeaveCall';

const mockNavigation = { addListener: () => () => undefined, isFocused: () => true };
jest.mock('expo-router', () => ({ useNavigation: () => mockNavigation }));
jest.mock('@/ui/kit', () => ({ goBackOrToTabs: jest.fn() }));

beforeEach(() => jest.clearAllMocks());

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

test('the screen closes if the browser returns to a page that was left during the call', async () => {
  const hangup = jest.fn(async () => ({ duration: 1 }));
  const call = { hangup } as Partial<VoiceCall> as VoiceCall;
  renderHook(() => useLeaveCall({ call, needsRecord: false, addCallRecord: jest.fn() }));
  dispatchEvent(new Event('pageshow'));
  expect(goBackOrToTabs).not.toHaveBeenCalled();
  dispatchEvent(new Event('pagehide'));
  expect(hangup).toHaveBeenCalledTimes(1);
  dispatchEvent(new Event('pageshow'));
  expect(goBackOrToTabs).toHaveBeenCalledTimes(1);
});
