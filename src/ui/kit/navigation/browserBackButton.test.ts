import type { addBrowserBackButtonListener as AddListener } from './browserBackButton';

const onRouterEvent = jest.fn();

const listeners: [string, EventListener][] = [];
const { addEventListener } = window;
Object.assign(window, {
  addEventListener(type: string, listener: EventListener) {
    listeners.push([type, listener]);
    // Ignore the option `capture`, like Chrome does for events whose target is the window.
    addEventListener.call(window, type, listener);
  },
});

/** Simulates loading or reloading the page. The browser's history stays unchanged. */
function loadApp(): { addBrowserBackButtonListener: typeof AddListener } {
  listeners.splice(0).forEach((listener) => window.removeEventListener(...listener));
  jest.resetModules();
  require('./historySteps');
  // Simulate the router, which starts after `historySteps` has loaded, but before
  // `browserBackButton`.
  window.addEventListener('popstate', () => onRouterEvent(window.location.pathname));
  return require('./browserBackButton');
}

let { addBrowserBackButtonListener } = loadApp();

/**
 * Waits until the browser has gone back or forward, and the app has undone this step if necessary.
 * New listeners are active by then, too.
 */
const waitForHistory = async () => {
  for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setTimeout(resolve));
};
const goBack = () => {
  window.history.back();
  return waitForHistory();
};

beforeEach(() => {
  onRouterEvent.mockClear();
  ['/list', '/chat', '/web-page'].forEach((path) => window.history.pushState({}, '', path));
});

test('each time the user goes back, an open sheet closes and the page stays', async () => {
  const close = jest.fn();
  const remove = addBrowserBackButtonListener(close, () => true);
  await waitForHistory();
  await goBack();
  await goBack();
  expect(close).toHaveBeenCalledTimes(2);
  expect(onRouterEvent).not.toHaveBeenCalled();
  expect(window.location.pathname).toBe('/web-page');

  remove();
  await goBack();
  expect(onRouterEvent).toHaveBeenCalledWith('/chat');
});

test('a sheet stays open when the user returns from another page to its page', async () => {
  const close = jest.fn();
  let isPageFocused = true;
  const remove = addBrowserBackButtonListener(close, () => isPageFocused);
  await waitForHistory();
  isPageFocused = false;
  window.history.pushState({}, '', '/another');
  window.history.pushState({}, '', '/third');
  await goBack();
  // Simulate a press on the app's own back button: first, the page with the sheet gains focus, and
  // then the browser goes back. Unlike the browser's back button, this must not close the sheet.
  isPageFocused = true;
  await goBack();
  remove();
  expect(onRouterEvent.mock.calls).toEqual([['/another'], ['/web-page']]);
  expect(close).not.toHaveBeenCalled();
});

test('the forward button neither closes an open sheet nor leaves the page', async () => {
  ['/first', '/second', '/third'].forEach((path, index) =>
    window.history.pushState({ index }, '', path),
  );
  const navigation = {
    get currentEntry() {
      return { index: window.history.state.index };
    },
    entries: () => Array(3).fill({ sameDocument: true }),
  };
  Object.assign(window, { navigation });
  await goBack();
  const close = jest.fn();
  const remove = addBrowserBackButtonListener(close, () => true);
  await waitForHistory();
  window.history.forward();
  await waitForHistory();
  expect(close).not.toHaveBeenCalled();
  expect(window.location.pathname).toBe('/second');

  await goBack();
  expect(close).toHaveBeenCalledTimes(1);
  expect(window.location.pathname).toBe('/second');
  remove();
  Object.assign(window, { navigation: undefined });
});

test('going back from the first page leaves the app at once, also after a reload', async () => {
  ['/other-website', '/first'].forEach((path) => window.history.pushState({}, '', path));
  const navigation = {
    currentEntry: { index: 1 },
    entries: () => [{ sameDocument: false }, { sameDocument: true }],
  };
  Object.assign(window, { navigation });
  const remove = addBrowserBackButtonListener(jest.fn(), () => true);
  await waitForHistory();
  remove();

  ({ addBrowserBackButtonListener } = loadApp());
  await goBack();
  expect(window.location.pathname).toBe('/other-website');
  Object.assign(window, { navigation: undefined });
});
