import { measureFirstChildLayout, measureItemLayout, measureParentSize } from './measureLayout';

/** An element of the page, of which only the size matters here. */
function element(height: number) {
  const box = { left: 0, top: 0, width: 300, height };
  const shown = {
    clientWidth: 300,
    clientHeight: height,
    getClientRects: () => [box],
    getBoundingClientRect: () => box,
  };
  const nothing = { left: 0, top: 0, width: 0, height: 0 };
  return Object.assign(shown as unknown as Element, {
    /** Another page comes to lie over it. */
    cover: () =>
      Object.assign(shown, {
        clientWidth: 0,
        clientHeight: 0,
        getClientRects: () => [],
        getBoundingClientRect: () => nothing,
      }),
  });
}

test('a list that is covered keeps the size that it and its rows had', () => {
  const [list, content, row] = [element(700), element(2000), element(58)];
  const measure = () => [
    measureParentSize(list),
    measureFirstChildLayout(content, list),
    measureItemLayout(row, { x: 0, y: 400, width: 300, height: 58 }),
  ];
  const before = measure();
  expect(before.map(({ height }) => height)).toEqual([700, 2000, 58]);
  for (const part of [list, content, row]) part.cover();
  expect(measure()).toEqual(before);
});
