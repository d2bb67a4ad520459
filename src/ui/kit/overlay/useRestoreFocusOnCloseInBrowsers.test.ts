import { act, createElement, type ComponentType } from 'react';
import { useRestoreFocusOnCloseInBrowsers } from './useRestoreFocusOnCloseInBrowsers';

const { createRoot } = require('react-dom/client');
const { Modal } = require('react-native-web') as { Modal: ComponentType<object> };
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

function OpenerFocusKeeper() {
  useRestoreFocusOnCloseInBrowsers();
  return null;
}

test.each([
  ['a button', createElement('button')],
  ['an autofocused field', createElement('input', { autoFocus: true })],
])(
  'after a modal with %s closes, its opener has focus and can be reached with Tab',
  (_, content) => {
    document.body.innerHTML = '<button id="opener"></button><div></div>';
    const opener = document.querySelector<HTMLElement>('#opener');
    opener?.focus();
    const root = createRoot(document.querySelector('div'));
    act(() => root.render(createElement(Modal, null, content, createElement(OpenerFocusKeeper))));
    expect(document.activeElement).not.toBe(opener);

    act(() => root.unmount());
    expect(document.activeElement).toBe(opener);
    expect(opener?.tabIndex).toBe(0);
  },
);
