import {
  areDimensionsEqual,
  areDimensionsNotEqual,
  measureFirstChildLayout as measureFirstChild,
  measureItemLayout as measureItem,
  measureParentSize as measureParent,
  roundOffPixel,
} from '@shopify/flash-list/dist/recyclerview/utils/measureLayout.web';

/*
 * Replaces the functions with which FlashList measures elements in browsers. If another screen
 * covers a list, its elements have the size 0. The list would then load more and more rows, and
 * lose its scroll position. So these functions return the last visible size instead.
 */

type Layout = ReturnType<typeof measureParent>;

const lastVisibleSizes = new WeakMap<Element, Layout>();

const isHidden = (element: Element): boolean => element.getClientRects().length === 0;

function measureOrReuseLastSize(element: Element, measure: () => Layout): Layout {
  const lastSize = lastVisibleSizes.get(element);
  if (lastSize && isHidden(element)) return lastSize;
  const size = measure();
  lastVisibleSizes.set(element, size);
  return size;
}

export { areDimensionsEqual, areDimensionsNotEqual, roundOffPixel };

export const measureParentSize: typeof measureParent = (view) =>
  measureOrReuseLastSize(view, () => measureParent(view));

export const measureFirstChildLayout: typeof measureFirstChild = (child, parent) =>
  measureOrReuseLastSize(child, () => measureFirstChild(child, parent));

export const measureItemLayout: typeof measureItem = (item, lastLayout) =>
  lastLayout && isHidden(item) ? { ...lastLayout, x: 0, y: 0 } : measureItem(item, lastLayout);
