import { ConsecutiveNumbers } from '@shopify/flash-list/dist/recyclerview/helpers/ConsecutiveNumbers';
import { RecyclerViewManager as FlashListManager } from '@shopify/flash-list/dist/recyclerview/RecyclerViewManager';

/** An estimate of the rows that are visible first. Pass it to a list in `overrideProps`. */
export interface InitialListSizeAndRowCount {
  /** The expected size of the list. */
  size: { width: number; height: number };
  /**
   * How many rows to render above the row at which the list opens. A chat opens at its last row, so
   * all other visible rows are above that row.
   */
  above: number;
}

type ListManagerProps<T> = ConstructorParameters<typeof FlashListManager<T>>[0];

/**
 * Decides which rows a FlashList renders. The original class needs several slow steps until all
 * visible rows appear. If the list passes the estimate `firstRows`, this class renders them in the
 * first step.
 */
export class RecyclerViewManager<T> extends FlashListManager<T> {
  private readonly firstRows?: InitialListSizeAndRowCount;

  constructor(props: ListManagerProps<T>) {
    super(props);
    this.firstRows = (props.overrideProps as { firstRows?: InitialListSizeAndRowCount } | undefined)
      ?.firstRows;
    if (this.firstRows) this.updateLayoutParams(this.firstRows.size, 0);
  }

  override computeVisibleIndices(): ConsecutiveNumbers {
    const { startIndex, endIndex } = super.computeVisibleIndices();
    const rowsAbove = this.getIsFirstLayoutComplete() ? 0 : (this.firstRows?.above ?? 0);
    return new ConsecutiveNumbers(Math.max(0, startIndex - rowsAbove), endIndex);
  }

  /** Handles new measurements of rows. Returns whether the list must render again. */
  override modifyChildrenLayout(...args: Parameters<FlashListManager<T>['modifyChildrenLayout']>) {
    const wasComplete = this.getIsFirstLayoutComplete();
    const hasChanged = super.modifyChildrenLayout(...args);
    const isFirstLayout = !wasComplete && this.getIsFirstLayoutComplete();
    if (hasChanged || !isFirstLayout || !this.firstRows) return hasChanged;
    // If the rows are smaller than estimated, render more rows to fill the list.
    const renderedRows = this.getRenderStack().size;
    this.recomputeEngagedIndices();
    return this.getRenderStack().size > renderedRows;
  }
}
