import { act, createElement, useRef } from 'react';
import type { View } from 'react-native';
import { useSheetContentDragHandling } from './useSheetContentDragHandling';

const { createRoot } = require('react-dom/client');
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

function Sheet() {
  const sheet = useRef<View>(null);
  const content = useRef<View>(null);
  useSheetContentDragHandling(sheet, content);
  return createElement(
    'div',
    { ref: sheet },
    createElement(
      'div',
      { ref: content },
      createElement('input'),
      createElement('p'),
      createElement('ul', { style: { overflowY: 'auto' } }, createElement('li')),
    ),
  );
}

test.each([
  ['text', 'p', true],
  ['a text field', 'input', false],
  ['a list that scrolls', 'li', false],
])('a drag on %s moves the sheet: %s, %s', (_, selector, movesSheet) => {
  document.body.innerHTML = '<div></div>';
  act(() => createRoot(document.querySelector('div')).render(createElement(Sheet)));
  Object.defineProperty(document.querySelector('ul'), 'scrollHeight', { value: 300 });
  const startDrag = jest.fn();
  document.body.addEventListener('pointerdown', startDrag, { once: true });
  document.querySelector(selector)?.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  expect(startDrag).toHaveBeenCalledTimes(movesSheet ? 1 : 0);
});
