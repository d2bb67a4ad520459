/*
 * Keeps one list in React state and fills it with pages from `getBillsList`. A new filter empties
 * the list, and the effect then requests the first page; `loadMore` and `retry` call `load`
 * directly. All requests go through `load`, which aborts the one before.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { BillDirection, getBillsList, type BillRecord } from '@/core/balance';
import { logger } from '@/core/diagnostics';

export enum FilterType {
  Total = 'total',
  Income = 'income',
  Outcome = 'outcome',
}

const PAGE_SIZE = 20;

const DIRECTIONS: Record<FilterType, BillDirection | undefined> = {
  [FilterType.Total]: undefined,
  [FilterType.Income]: BillDirection.Income,
  [FilterType.Outcome]: BillDirection.Outcome,
};

interface BillList {
  bills: BillRecord[];
  isLoading: boolean;
  hasFailed: boolean;
  hasMore: boolean;
  cursor?: string;
}

const EMPTY: BillList = { bills: [], isLoading: true, hasFailed: false, hasMore: true };

/** The user's bills, page by page. Only the newest request writes the list. */
export function useBills() {
  const [filter, setFilter] = useState(FilterType.Total);
  const [list, setList] = useState(EMPTY);
  const running = useRef<AbortController>(undefined);

  const load = useCallback((direction?: BillDirection, loadMoreKey?: string) => {
    running.current?.abort();
    const request = new AbortController();
    running.current = request;
    const { signal } = request;
    getBillsList({ limit: PAGE_SIZE, loadMoreKey, direction }, signal).then(
      (page) => {
        // An answer may already have arrived when its request is aborted. Each callback therefore
        // checks the signal of its own request, as `running.current` may hold a newer one.
        if (signal.aborted) return;
        setList((known) => ({
          bills: loadMoreKey === undefined ? page.items : [...known.bills, ...page.items],
          isLoading: false,
          hasFailed: false,
          hasMore: page.hasMore,
          cursor: page.loadMoreKey,
        }));
      },
      (error: unknown) => {
        if (signal.aborted) return;
        logger.error('loadBills error', error);
        // Keeps the loaded bills and the cursor, so `loadMore` can ask for the same page again.
        setList((known) => ({ ...known, isLoading: false, hasFailed: true }));
      },
    );
  }, []);

  useEffect(() => {
    load(DIRECTIONS[filter]);
    return () => running.current?.abort();
  }, [load, filter]);

  return {
    ...list,
    filter,
    loadMore(): void {
      setList((known) => ({ ...known, isLoading: true, hasFailed: false }));
      load(DIRECTIONS[filter], list.cursor ?? '');
    },
    retry(): void {
      setList(EMPTY);
      load(DIRECTIONS[filter]);
    },
    changeFilter(next: FilterType): void {
      // Without this check, a press on the active tab would empty the list for good: the filter
      // would stay the same, so the effect would not run and nothing would request the bills
      // again.
      if (next === filter) return;
      sensorTrack.click('bill_detail_click', { content_info: { content: next } });
      // The list of the former filter must not show under the new one, not even for a moment.
      setList(EMPTY);
      setFilter(next);
    },
  };
}
