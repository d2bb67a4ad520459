import { renderHook } from '@testing-library/react-native';
import { useGoOnAtStart } from './useGoOnAtStart.web';

/** Tells the list that its height has changed. */
let resize: () => void;
globalThis.ResizeObserver = class {
  constructor(tell: () => void) {
    resize = tell;
  }
  observe = () => resize();
  unobserve = () => undefined;
  disconnect = () => undefined;
} as never;

const listen = () => new Promise((resolve) => setTimeout(resolve, 200));

it('asks for more when a reader stands at the start, and not under another screen', async () => {
  const node = { scrollTop: 0, clientHeight: 0 };
  const list = { current: { getScrollableNode: () => node } as never };
  const goOn = jest.fn();
  const { rerender } = renderHook(({ id }: { id: string }) => useGoOnAtStart(list, id, goOn), {
    initialProps: { id: 'm20' },
  });
  await listen();
  expect(goOn).toHaveBeenCalledTimes(0);
  node.clientHeight = 700;
  resize();
  await listen();
  expect(goOn).toHaveBeenCalledTimes(1);
  rerender({ id: 'm1' });
  await listen();
  expect(goOn).toHaveBeenCalledTimes(2);
  node.scrollTop = 1000;
  resize();
  await listen();
  expect(goOn).toHaveBeenCalledTimes(2);
});
