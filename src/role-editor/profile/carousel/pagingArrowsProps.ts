export interface PagingArrowsProps {
  /** Called with 1 for the next and -1 for the previous image. */
  onStep: (by: 1 | -1) => void;
}
