import { act, renderHook } from '@testing-library/react-native';
import type { BubbleSlices } from './getBubbleSlices';
import { useAreBubbleImagesReady } from './useAreBubbleImagesReady.web';

const slices = Object.fromEntries(
  Array.from('123456789', (name) => [name, `${name}.png`]),
) as unknown as BubbleSlices;

test('reports true when all nine images have loaded, and at once for the next bubble', async () => {
  const answers: (() => void)[] = [];
  const decode = () => new Promise<void>((resolve) => answers.push(resolve));
  Object.assign(globalThis, {
    Image: class {
      decode = decode;
    },
  });

  const first = renderHook(() => useAreBubbleImagesReady(slices));
  expect(answers).toHaveLength(9);
  await act(async () => answers.slice(1).forEach((answer) => answer()));
  expect(first.result.current).toBe(false);
  await act(async () => answers[0]!());
  expect(first.result.current).toBe(true);

  expect(renderHook(() => useAreBubbleImagesReady({ ...slices })).result.current).toBe(true);
  expect(answers).toHaveLength(9);
});
