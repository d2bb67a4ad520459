export interface PagingArrowsProps {
  /** To the next picture, or to the one before. */
  onStep: (by: 1 | -1) => void;
}
