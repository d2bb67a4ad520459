import { openScreenAndCloseOthers } from './openScreenAndCloseOthers.web';

jest.mock('expo-router', () => ({
  router: { canDismiss: () => true, dismissAll: jest.fn(), replace: jest.fn() },
}));

const router = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  router.mockClear();
  window.addEventListener('popstate', router);
});
afterEach(() => jest.useRealTimers());

const writeUrlOfNewScreen = () => window.history.replaceState({ id: 'new' }, '', '/new');
const waitFiveSeconds = () => jest.advanceTimersByTime(5000);

/** Simulates a step back in the browser's history, by the router or by the user. */
function goBack(): void {
  // Bypass the patched `window.history.replaceState`, because a real step back does not call it.
  History.prototype.replaceState.call(window.history, { id: 'first' }, '', '/first');
  window.dispatchEvent(new PopStateEvent('popstate'));
}

test.each([
  ['goes back in time', [goBack, writeUrlOfNewScreen], '/new', 1],
  ['goes back late', [writeUrlOfNewScreen, goBack], '/new', 0],
  ['does not go back', [writeUrlOfNewScreen, waitFiveSeconds, goBack], '/first', 1],
])('the URL belongs to the shown screen if the browser %s', (_, steps, url, eventCount) => {
  openScreenAndCloseOthers('/');
  steps.forEach((step) => step());
  expect(window.location.pathname).toBe(url);
  expect(router).toHaveBeenCalledTimes(eventCount);
});

test('the five seconds begin again when screens are closed a second time', () => {
  openScreenAndCloseOthers('/');
  jest.advanceTimersByTime(3000);
  openScreenAndCloseOthers('/');
  writeUrlOfNewScreen();
  jest.advanceTimersByTime(4000);
  goBack();
  expect(router).not.toHaveBeenCalled();
});
