import { ConsecutiveNumbers } from '@shopify/flash-list/dist/recyclerview/helpers/ConsecutiveNumbers';
import { RecyclerViewManager as Manager } from '@shopify/flash-list/dist/recyclerview/RecyclerViewManager';

/** What a list can be told beforehand, among its `overrideProps`. */
export interface FirstRows {
  /** What rows will have for themselves. */
  size: { width: number; height: number };
  /** How many to draw with the one that the list begins at. */
  above: number;
}

type Props<T> = ConstructorParameters<typeof Manager<T>>[0];

/**
 * Decides which rows the library of lists draws. Left alone it first draws none, to learn its size,
 * then one or two, to learn theirs, and has the whole page laid out for each step. A list that knows
 * its first rows draws them all at once, and is set right by what it measures then.
 */
export class RecyclerViewManager<T> extends Manager<T> {
  private readonly firstRows?: FirstRows;

  constructor(props: Props<T>) {
    super(props);
    this.firstRows = (props.overrideProps as { firstRows?: FirstRows } | undefined)?.firstRows;
    if (this.firstRows) this.updateLayoutParams(this.firstRows.size, 0);
  }

  override computeVisibleIndices(): ConsecutiveNumbers {
    const { startIndex, endIndex } = super.computeVisibleIndices();
    const above = this.getIsFirstLayoutComplete() ? 0 : (this.firstRows?.above ?? 0);
    return new ConsecutiveNumbers(Math.max(0, startIndex - above), endIndex);
  }

  override modifyChildrenLayout(...change: Parameters<Manager<T>['modifyChildrenLayout']>) {
    const wasComplete = this.getIsFirstLayoutComplete();
    const isChanged = super.modifyChildrenLayout(...change);
    const isComplete = !wasComplete && this.getIsFirstLayoutComplete();
    if (isChanged || !isComplete || !this.firstRows) return isChanged;
    // Low rows have left room above them.
    const drawn = this.getRenderStack().size;
    this.recomputeEngagedIndices();
    return this.getRenderStack().size > drawn;
  }
}
