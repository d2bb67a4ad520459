import { addStepListener, getPlace } from './browserSteps';

const hearRouter = jest.fn();
// As the router does, it begins to listen after the module was loaded.
window.addEventListener('popstate', () => hearRouter(window.location.pathname));

const stepBack = async () => {
  window.history.back();
  // A step, and the return from it, take some turns each, however long those are.
  for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setTimeout(resolve));
};

beforeEach(() => {
  hearRouter.mockClear();
  ['/list', '/chat', '/web-page'].forEach((path) => window.history.pushState({}, '', path));
});

test('an open sheet takes each step back for itself, and the page stays', async () => {
  const close = jest.fn();
  const remove = addStepListener({ hear: close, isInView: () => true, place: getPlace() });
  await stepBack();
  await stepBack();
  expect(close).toHaveBeenCalledTimes(2);
  expect(hearRouter).not.toHaveBeenCalled();
  expect(window.location.pathname).toBe('/web-page');

  remove();
  await stepBack();
  expect(hearRouter).toHaveBeenCalledWith('/chat');
});

test('a sheet hears nothing while its page is covered, nor of the return to that page', async () => {
  const close = jest.fn();
  const place = `${window.location.origin}/chat`;
  let isInView = false;
  const remove = addStepListener({ hear: close, isInView: () => isInView, place });
  window.history.pushState({}, '', '/another');
  await stepBack();
  // The router has shown the page before it moves the browser.
  isInView = true;
  await stepBack();
  remove();
  expect(hearRouter.mock.calls).toEqual([['/web-page'], ['/chat']]);
  expect(close).not.toHaveBeenCalled();
});
