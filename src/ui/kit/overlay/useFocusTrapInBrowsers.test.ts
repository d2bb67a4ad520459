import { act, createElement, useRef } from 'react';
import type { View } from 'react-native';
import { useFocusTrapInBrowsers } from './useFocusTrapInBrowsers';

const { createRoot } = require('react-dom/client');
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

/** A form whose last button is disabled until the field is filled in. */
function Form() {
  const form = useRef<View>(null);
  useFocusTrapInBrowsers(form);
  return createElement(
    'form',
    { ref: form, tabIndex: -1, 'aria-modal': true },
    createElement('input'),
    createElement('button', { id: 'cancel' }),
    createElement('button', { id: 'save', disabled: true }),
  );
}

// Make all elements count as visible. The test environment has no layout, so `getClientRects` would
// always return an empty list.
Object.assign(Element.prototype, { getClientRects: () => [{}] });

const pressTab = () =>
  document.activeElement?.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true }),
  );

test('Tab stays in the form, also if its last button is disabled, and the opener gets the focus back', () => {
  document.body.innerHTML = '<button id="opener"></button><div></div>';
  const opener = document.querySelector<HTMLElement>('#opener');
  opener?.focus();
  const root = createRoot(document.querySelector('div'));
  act(() => root.render(createElement(Form)));
  expect(document.activeElement?.tagName).toBe('FORM');

  document.querySelector<HTMLElement>('#cancel')?.focus();
  pressTab();
  expect(document.activeElement?.tagName).toBe('INPUT');

  // The focused control disappears, so the browser moves the focus out of the form.
  document.querySelector<HTMLElement>('#cancel')?.focus();
  document.querySelector('#cancel')?.remove();
  expect(document.activeElement).toBe(document.body);
  pressTab();
  expect(document.activeElement?.tagName).toBe('INPUT');

  act(() => root.unmount());
  expect(document.activeElement).toBe(opener);
});

test('a control that disappears from the upper of two overlays leaves the focus in that overlay', () => {
  document.body.innerHTML = '<div></div>';
  const root = createRoot(document.querySelector('div'));
  act(() => root.render([createElement(Form, { key: 1 }), createElement(Form, { key: 2 })]));
  const upper = document.querySelectorAll('form')[1];
  upper?.querySelector<HTMLElement>('#cancel')?.focus();
  upper?.querySelector('#cancel')?.remove();
  pressTab();
  expect(document.activeElement).toBe(upper?.querySelector('input'));
  act(() => root.unmount());
});
