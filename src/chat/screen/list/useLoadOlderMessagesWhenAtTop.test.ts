import { renderHook } from '@testing-library/react-native';
import { useLoadOlderMessagesWhenAtTop } from './useLoadOlderMessagesWhenAtTop.web';

/** Simulates a change of the list's height. */
let resize: () => void;
globalThis.ResizeObserver = class {
  constructor(onResize: () => void) {
    resize = onResize;
  }
  observe = () => resize();
  unobserve = () => undefined;
  disconnect = () => undefined;
} as never;

const waitForTimer = () => new Promise((resolve) => setTimeout(resolve, 200));

it('loads older messages while the reader is at the top, but not below another screen', async () => {
  const node = { scrollTop: 0, clientHeight: 0 };
  const list = { current: { getScrollableNode: () => node } as never };
  const loadOlder = jest.fn();
  const { rerender } = renderHook(
    ({ id, canLoad = true }: { id: string; canLoad?: boolean }) =>
      useLoadOlderMessagesWhenAtTop(list, id, canLoad ? loadOlder : undefined),
    { initialProps: { id: 'm20' } },
  );
  await waitForTimer();
  expect(loadOlder).toHaveBeenCalledTimes(0);
  node.clientHeight = 700;
  resize();
  await waitForTimer();
  expect(loadOlder).toHaveBeenCalledTimes(1);
  rerender({ id: 'm1' });
  await waitForTimer();
  expect(loadOlder).toHaveBeenCalledTimes(2);
  // While the chat opens at an old message, the list loads nothing.
  rerender({ id: 'm0', canLoad: false });
  await waitForTimer();
  rerender({ id: 'm0' });
  await waitForTimer();
  expect(loadOlder).toHaveBeenCalledTimes(3);
  node.scrollTop = 1000;
  resize();
  await waitForTimer();
  expect(loadOlder).toHaveBeenCalledTimes(3);
});
