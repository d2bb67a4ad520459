import { act, renderHook } from '@testing-library/react-native';
import { StrictMode } from 'react';
import { goBackOrToTabs } from '@/ui/kit';
import { useLeaveCall } from './useLeaveCall';

const mockNavigation = { addListener: () => () => undefined, isFocused: () => true };
jest.mock('expo-router', () => ({ useNavigation: () => mockNavigation }));
jest.mock('@/ui/kit', () => ({ goBackOrToTabs: jest.fn() }));

beforeEach(() => jest.clearAllMocks());

test('a call continues when strict mode mounts its screen twice, and ends once', async () => {
  const endCall = jest.fn();
  const { result, unmount } = renderHook(() => useLeaveCall(endCall), { wrapper: StrictMode });
  await act(async () => {});
  expect(endCall).not.toHaveBeenCalled();

  expect(result.current()).toBe(true);
  expect(result.current()).toBe(false);
  unmount();
  await act(async () => {});
  expect(endCall).toHaveBeenCalledTimes(1);
});

test('a call ends when its screen unmounts', async () => {
  const endCall = jest.fn();
  renderHook(() => useLeaveCall(endCall)).unmount();
  await act(async () => {});
  expect(endCall).toHaveBeenCalledTimes(1);
});

test('the screen closes if the browser returns to a page that was left during the call', () => {
  const endCall = jest.fn();
  renderHook(() => useLeaveCall(endCall));
  dispatchEvent(new Event('pageshow'));
  expect(goBackOrToTabs).not.toHaveBeenCalled();
  dispatchEvent(new Event('pagehide'));
  expect(endCall).toHaveBeenCalledTimes(1);
  dispatchEvent(new Event('pageshow'));
  expect(goBackOrToTabs).toHaveBeenCalledTimes(1);
});
