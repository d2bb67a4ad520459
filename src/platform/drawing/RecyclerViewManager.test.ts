import { RecyclerViewManager, type FirstRows } from './RecyclerViewManager';

const SIZE = { width: 370, height: 700 };

/** A chat of fifty messages, before anything of it is on the screen. */
function openList(firstRows?: FirstRows) {
  const props = {
    data: Array.from({ length: 50 }, (_, i) => i),
    renderItem: () => null,
    drawDistance: 0,
    maintainVisibleContentPosition: { startRenderingFromBottom: true },
    overrideProps: { firstRows, initialDrawBatchSize: 10 },
  };
  const list = new RecyclerViewManager<number>(props);
  list.updateProps(props);
  list.processDataUpdate();
  const readDrawn = () => [...list.getRenderStack().values()].map(({ index }) => index).sort();
  /** Its rows are drawn, and as high as that. Answers whether there is more to draw. */
  const measure = (height: number) => {
    list.updateLayoutParams(SIZE, 0);
    const dimensions = { width: SIZE.width, height };
    return list.modifyChildrenLayout(
      readDrawn().map((index) => ({ index, dimensions })),
      props.data.length,
    );
  };
  return { readDrawn, measure };
}

test('a list that knows its first rows draws them all before it is measured', () => {
  expect(openList().readDrawn()).toEqual([]);
  const { readDrawn, measure } = openList({ size: SIZE, above: 9 });
  expect(readDrawn()).toEqual([40, 41, 42, 43, 44, 45, 46, 47, 48, 49]);
  expect(measure(80)).toBe(false);
});

test('low rows get company at once', () => {
  const { readDrawn, measure } = openList({ size: SIZE, above: 9 });
  expect(measure(50)).toBe(true);
  expect(readDrawn()).toHaveLength(14);
});
