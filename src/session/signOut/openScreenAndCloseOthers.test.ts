import { openScreenAndCloseOthers } from './openScreenAndCloseOthers.web';

jest.mock('expo-router', () => ({
  router: { canDismiss: () => true, dismissAll: jest.fn(), replace: jest.fn() },
}));

test('watches the URLs that the router writes for five seconds after the last call', () => {
  jest.useFakeTimers();
  const { replaceState } = window.history;
  const isWatching = () => window.history.replaceState !== replaceState;
  openScreenAndCloseOthers('/');
  jest.advanceTimersByTime(3000);
  openScreenAndCloseOthers('/');
  jest.advanceTimersByTime(4000);
  expect(isWatching()).toBe(true);
  jest.advanceTimersByTime(1000);
  expect(isWatching()).toBe(false);
  jest.useRealTimers();
});
