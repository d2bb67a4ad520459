import {
  areDimensionsEqual,
  areDimensionsNotEqual,
  measureFirstChildLayout as measureFirstChild,
  measureItemLayout as measureItem,
  measureParentSize as measureParent,
  roundOffPixel,
} from '@shopify/flash-list/dist/recyclerview/utils/measureLayout.web';

/*
 * How the library of lists measures in a browser, where a page that lies under another one has no
 * size. Its lists keep the one that they had: they would take all their rows for empty, load one
 * page after the other to fill the room, and lose the reader's place.
 */

type Layout = ReturnType<typeof measureParent>;

const sizes = new WeakMap<Element, Layout>();

const isCovered = (element: Element): boolean => element.getClientRects().length === 0;

function keep(element: Element, measure: () => Layout): Layout {
  const known = sizes.get(element);
  if (known && isCovered(element)) return known;
  const size = measure();
  sizes.set(element, size);
  return size;
}

export { areDimensionsEqual, areDimensionsNotEqual, roundOffPixel };

export const measureParentSize: typeof measureParent = (view) =>
  keep(view, () => measureParent(view));

export const measureFirstChildLayout: typeof measureFirstChild = (child, parent) =>
  keep(child, () => measureFirstChild(child, parent));

export const measureItemLayout: typeof measureItem = (item, known) =>
  known && isCovered(item) ? { ...known, x: 0, y: 0 } : measureItem(item, known);
