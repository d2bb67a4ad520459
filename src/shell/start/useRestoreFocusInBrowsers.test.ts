import { act, createElement } from 'react';
import { useRestoreFocusInBrowsers } from './useRestoreFocusInBrowsers';

const { createRoot } = require('react-dom/client');
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let mockPage = 'chats';
let mockEmitStateChange = () => {};
const mockNavigation = {
  isReady: () => true,
  getCurrentRoute: () => ({ key: mockPage }),
  addListener: (_: 'state', listener: () => void) => {
    mockEmitStateChange = listener;
    return () => {};
  },
};
jest.mock('expo-router', () => ({ useNavigationContainerRef: () => mockNavigation }));

const getElement = (id: string) => document.getElementById(id)!;

function navigateTo(page: string) {
  mockPage = page;
  // Simulates browsers, which remove the focus from an element when another page covers it.
  (document.activeElement as HTMLElement).blur();
  mockEmitStateChange();
  // `useRestoreFocusInBrowsers` moves the focus at the next paint, so wait for that.
  jest.advanceTimersByTime(20);
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('going back restores the focus of a button, but not of a text field', () => {
  document.body.innerHTML =
    '<div></div><button id="row"></button><input id="search"><button id="back"></button>';
  const TestComponent = () => {
    useRestoreFocusInBrowsers();
    return null;
  };
  act(() => createRoot(document.querySelector('div')).render(createElement(TestComponent)));

  getElement('row').focus();
  navigateTo('chat');
  expect(document.activeElement).toBe(document.body);
  getElement('back').focus();
  navigateTo('chats');
  expect(document.activeElement).toBe(getElement('row'));

  getElement('search').focus();
  navigateTo('chat');
  navigateTo('chats');
  expect(document.activeElement).toBe(document.body);
});

test('a new page focuses its title as soon as the title is rendered', () => {
  Object.assign(Element.prototype, { getClientRects: () => [{}] });
  document.body.innerHTML = '<div></div><main data-page></main>';
  const TestComponent = () => {
    useRestoreFocusInBrowsers();
    return null;
  };
  act(() => createRoot(document.querySelector('div')).render(createElement(TestComponent)));
  navigateTo('settings');
  jest.advanceTimersByTime(300);
  expect(document.activeElement).toBe(document.body);

  document.querySelector('main')!.innerHTML = '<button></button><h1 id="title"></h1>';
  jest.advanceTimersByTime(300);
  expect(document.activeElement).toBe(getElement('title'));

  // When the user presses a scroll key, the focus must move from the title to a scrollable list.
  document.querySelector('main')!.append(document.createElement('section'));
  const list = document.querySelector('section')!;
  list.style.overflowY = 'auto';
  Object.defineProperty(list, 'scrollHeight', { value: 900 });
  document.elementFromPoint = () => list;
  const press = (key: string) =>
    getElement('title').dispatchEvent(new KeyboardEvent('keydown', { key }));
  press('Shift');
  expect(document.activeElement).toBe(getElement('title'));
  press('PageDown');
  expect(document.activeElement).toBe(list);
  jest.useRealTimers();
});
