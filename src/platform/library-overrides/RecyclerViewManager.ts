import { ConsecutiveNumbers } from '@shopify/flash-list/dist/recyclerview/helpers/ConsecutiveNumbers';
import { RecyclerViewManager as FlashListManager } from '@shopify/flash-list/dist/recyclerview/RecyclerViewManager';

/**
 * An estimate for the first render of a list, before its size is measured. Pass the estimate to the
 * list as `overrideProps.firstRows`.
 */
export interface InitialListSizeAndRowCount {
  size: { width: number; height: number };
  /**
   * How many rows are visible above the row at which the list opens. For example, a chat opens at
   * its last row, so all other visible rows are above that row.
   */
  above: number;
}

type ListManagerProps<T> = ConstructorParameters<typeof FlashListManager<T>>[0];

/**
 * Decides which rows a FlashList renders. Replaces the library's class, which needs several slow
 * renders to show all visible rows. With the estimate `firstRows`, one render is usually enough.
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
