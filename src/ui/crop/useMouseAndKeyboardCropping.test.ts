import { act, createElement, useRef } from 'react';
import type { View } from 'react-native';
import { useMouseAndKeyboardCropping } from './useMouseAndKeyboardCropping';

const { createRoot } = require('react-dom/client');
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test.each([
  ['one step of a mouse wheel', { deltaY: 100 }, 0.86],
  ['one step of a mouse wheel with the Ctrl key', { deltaY: 100, ctrlKey: true }, 0.86],
  ['a pinch on a trackpad', { deltaY: -5, ctrlKey: true }, 1.05],
])('%s changes the zoom moderately', (_, event, zoom) => {
  const moveImage = jest.fn();
  function Area() {
    const area = useRef<View>(null);
    useMouseAndKeyboardCropping(area, moveImage);
    return createElement('div', { ref: area });
  }
  document.body.innerHTML = '<main></main>';
  act(() => createRoot(document.querySelector('main')).render(createElement(Area)));
  document.querySelector('div')?.dispatchEvent(new WheelEvent('wheel', event));
  expect(moveImage).toHaveBeenCalledWith({ zoom: expect.closeTo(zoom) });
});
