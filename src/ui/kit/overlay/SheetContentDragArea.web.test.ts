import { act, createElement } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { SheetContentDragArea } from './SheetContentDragArea';

const { createRoot } = require('react-dom/client');
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

jest.mock('react-native-gesture-handler', () => ({
  ...jest.requireActual('react-native-gesture-handler'),
  GestureDetector: ({ children }: { children: unknown }) => children,
}));

test.each([
  ['text', 'p', true],
  ['a text field', 'input', false],
  ['a list that scrolls', 'li', false],
])('a drag on %s moves the sheet: %s, %s', (_, selector, movesSheet) => {
  document.body.innerHTML = '<div></div>';
  const content = [
    createElement('input', { key: 1 }),
    createElement('p', { key: 2 }),
    createElement('ul', { key: 3, style: { overflowY: 'auto' } }, createElement('li')),
  ];
  const area = createElement(SheetContentDragArea, {
    canDrag: true,
    createDragGesture: () => Gesture.Pan(),
    children: content,
  });
  act(() => createRoot(document.querySelector('div')).render(area));
  Object.defineProperty(document.querySelector('ul'), 'scrollHeight', { value: 300 });
  const startDrag = jest.fn();
  document.body.addEventListener('pointerdown', startDrag, { once: true });
  document.querySelector(selector)?.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  expect(startDrag).toHaveBeenCalledTimes(movesSheet ? 1 : 0);
});
