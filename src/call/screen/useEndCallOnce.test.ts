import { act, renderHook } from '@testing-library/react-native';
import { StrictMode } from 'react';
import { goBackOrToTabs } from '@/ui/kit';
import { useEndCallOnce } from './useEndCallOnce';

const mockNavigation = { addListener: () => () => undefined, isFocused: () => true };
jest.mock('expo-router', () => ({ useNavigation: () => mockNavigation }));
jest.mock('@/ui/kit', () => ({ goBackOrToTabs: jest.fn() }));

beforeEach(() => jest.clearAllMocks());

test('a call continues when strict mode mounts its screen twice, and ends once', async () => {
  const hangUp = jest.fn();
  const { result, unmount } = renderHook(() => useEndCallOnce(hangUp), { wrapper: StrictMode });
  await act(async () => {});
  expect(hangUp).not.toHaveBeenCalled();

  const showReason = jest.fn();
  result.current(showReason);
  result.current(showReason);
  unmount();
  await act(async () => {});
  expect(hangUp).toHaveBeenCalledTimes(1);
  expect(showReason).toHaveBeenCalledTimes(1);
});

test('a call ends when its screen unmounts', async () => {
  const hangUp = jest.fn();
  renderHook(() => useEndCallOnce(hangUp)).unmount();
  await act(async () => {});
  expect(hangUp).toHaveBeenCalledTimes(1);
});

test('the screen closes if the browser returns to a page that was left during the call', () => {
  const hangUp = jest.fn();
  renderHook(() => useEndCallOnce(hangUp));
  dispatchEvent(new Event('pageshow'));
  expect(goBackOrToTabs).not.toHaveBeenCalled();
  dispatchEvent(new Event('pagehide'));
  expect(hangUp).toHaveBeenCalledTimes(1);
  dispatchEvent(new Event('pageshow'));
  expect(goBackOrToTabs).toHaveBeenCalledTimes(1);
});
