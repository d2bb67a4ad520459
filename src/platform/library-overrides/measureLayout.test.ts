import { measureFirstChildLayout, measureItemLayout, measureParentSize } from './measureLayout';

function createElement(height: number) {
  const box = { left: 0, top: 0, width: 300, height };
  const fields = {
    clientWidth: 300,
    clientHeight: height,
    getClientRects: () => [box],
    getBoundingClientRect: () => box,
  };
  const emptyBox = { left: 0, top: 0, width: 0, height: 0 };
  return Object.assign(fields as unknown as Element, {
    /** Simulates another screen covering the element. Browsers then report an empty size. */
    hide: () =>
      Object.assign(fields, {
        clientWidth: 0,
        clientHeight: 0,
        getClientRects: () => [],
        getBoundingClientRect: () => emptyBox,
      }),
  });
}

test('a covered list and its rows keep their last visible size', () => {
  const [list, content, row] = [createElement(700), createElement(2000), createElement(58)];
  const measure = () => [
    measureParentSize(list),
    measureFirstChildLayout(content, list),
    measureItemLayout(row, { x: 0, y: 400, width: 300, height: 58 }),
  ];
  const before = measure();
  expect(before.map(({ height }) => height)).toEqual([700, 2000, 58]);
  for (const part of [list, content, row]) part.hide();
  expect(measure()).toEqual(before);
});
