import type { PagingArrowsProps } from './pagingArrowsProps';

/** Fingers swipe. */
export function PagingArrows(_: PagingArrowsProps) {
  return null;
}
