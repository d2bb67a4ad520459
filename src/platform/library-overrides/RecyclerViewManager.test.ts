/*
 * Checks the first render of a list that gets an estimate of its size and row count. `createList`
 * drives the manager directly, without React: it passes the props, processes the data and then
 * reports row heights as a real layout would. The tests compare the rendered rows before and after
 * that report.
 */
import { RecyclerViewManager, type InitialListSizeAndRowCount } from './RecyclerViewManager';

const SIZE = { width: 370, height: 700 };

/** Creates a list of 50 rows that opens at its last row. The list has no layout yet. */
function createList(firstRows?: InitialListSizeAndRowCount) {
  // With a `drawDistance` of 0, no rows are rendered beyond the visible area as a reserve, so the
  // tests can expect exact counts.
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
  const getRenderedRows = () =>
    [...list.getRenderStack().values()].map(({ index }) => index).sort();
  /** Reports the height of the rendered rows. Returns whether the list must render again. */
  const setRowHeight = (height: number) => {
    list.updateLayoutParams(SIZE, 0);
    const dimensions = { width: SIZE.width, height };
    return list.modifyChildrenLayout(
      getRenderedRows().map((index) => ({ index, dimensions })),
      props.data.length,
    );
  };
  return { getRenderedRows, setRowHeight };
}

test('a list with an estimate renders its first rows before it is measured', () => {
  expect(createList().getRenderedRows()).toEqual([]);
  const { getRenderedRows, setRowHeight } = createList({ size: SIZE, above: 9 });
  // Row 49 and the 9 rows above it. The indices all have two digits, so the default sort, which
  // compares text, keeps them in numeric order.
  expect(getRenderedRows()).toEqual([40, 41, 42, 43, 44, 45, 46, 47, 48, 49]);
  // 10 rows of 80 fill the height of 700, so no rows are added.
  expect(setRowHeight(80)).toBe(false);
});

test('a list renders more rows if its rows are lower than estimated', () => {
  const { getRenderedRows, setRowHeight } = createList({ size: SIZE, above: 9 });
  // 10 rows of 50 cover only 500 of 700. The list needs 700 / 50 = 14 rows.
  expect(setRowHeight(50)).toBe(true);
  expect(getRenderedRows()).toHaveLength(14);
});
