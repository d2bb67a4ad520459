import type { addBrowserBackButtonListener as AddListener } from './browserHistory';

const onRouterEvent = jest.fn();
// Simulates the router. Add its listener before `browserHistory` is loaded, to test that
// `browserHistory` still handles each event first.
window.addEventListener('popstate', () => onRouterEvent(window.location.pathname));
const { addBrowserBackButtonListener } = require('./browserHistory') as {
  addBrowserBackButtonListener: typeof AddListener;
};

/**
 * Lets 20 timers run, one after another. By then, the browser has gone back or forward, and
 * `browserHistory` has undone this step if necessary. Listeners that were added with
 * `addBrowserBackButtonListener` are active, too.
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
  // Simulate a press on the app's own back button, not on the browser's. The page with the sheet
  // then gets the focus before the browser goes back, and the sheet must stay open.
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
