import { addBrowserBackButtonListener, getBrowserHistoryPosition } from './browserHistory';

const onRouterEvent = jest.fn();
// Simulates the router, which adds its listener after `browserHistory` has added its own.
window.addEventListener('popstate', () => onRouterEvent(window.location.pathname));

const goBack = async () => {
  window.history.back();
  // The browser goes back asynchronously. If a sheet is open, the app then goes forward again, to
  // stay on the page. Both have happened after 20 turns of the event loop.
  for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setTimeout(resolve));
};

beforeEach(() => {
  onRouterEvent.mockClear();
  ['/list', '/chat', '/web-page'].forEach((path) => window.history.pushState({}, '', path));
});

test('each time the user goes back, an open sheet closes and the page stays', async () => {
  const close = jest.fn();
  const remove = addBrowserBackButtonListener({
    onBack: close,
    isPageFocused: () => true,
    position: getBrowserHistoryPosition(),
  });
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
  const position = `${window.location.origin}/chat`;
  let isPageFocused = false;
  const remove = addBrowserBackButtonListener({
    onBack: close,
    isPageFocused: () => isPageFocused,
    position,
  });
  window.history.pushState({}, '', '/another');
  await goBack();
  // Simulate that the app itself goes back to the page of the sheet: the page then has the focus
  // before the browser goes back. The sheet must stay open, because the user has not pressed the
  // back button.
  isPageFocused = true;
  await goBack();
  remove();
  expect(onRouterEvent.mock.calls).toEqual([['/web-page'], ['/chat']]);
  expect(close).not.toHaveBeenCalled();
});
