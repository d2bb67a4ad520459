import type { PagingArrowsProps } from './pagingArrowsProps';

/** Shows nothing on phones, where users swipe. */
export function PagingArrows(_: PagingArrowsProps) {
  return null;
}
