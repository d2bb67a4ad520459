import { act, createElement, type ComponentType } from 'react';
import { useKeptOpener } from './useKeptOpener';

const { createRoot } = require('react-dom/client');
const { Modal } = require('react-native-web') as { Modal: ComponentType<object> };
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

function Opening() {
  useKeptOpener();
  return null;
}

test.each([
  ['a button', createElement('button')],
  ['a field that takes the focus at once', createElement('input', { autoFocus: true })],
])('the opener of a modal with %s gets the focus back, and Tab still finds it', (_, content) => {
  document.body.innerHTML = '<button id="opener"></button><div></div>';
  const opener = document.querySelector<HTMLElement>('#opener');
  opener?.focus();
  const root = createRoot(document.querySelector('div'));
  act(() => root.render(createElement(Modal, null, content, createElement(Opening))));
  expect(document.activeElement).not.toBe(opener);

  act(() => root.unmount());
  expect(document.activeElement).toBe(opener);
  expect(opener?.tabIndex).toBe(0);
});
