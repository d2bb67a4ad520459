import { useMemo, useRef, useState } from 'react';

/**
 * Returns the newest items, which are at the end of the list. Each call of `loadMore` adds a page
 * of older items. The added pages stay when the list changes.
 */
export function usePaginate<Item>({ data }: { data: readonly Item[] }, pageSize = 20) {
  const [pages, setPages] = useState(1);
  const [loading, setLoading] = useState(false);
  const isLoading = useRef(false);
  const page = useMemo(() => data.slice(-pages * pageSize), [data, pages, pageSize]);
  const hasMore = data.length > pages * pageSize;

  const loadMore = () => {
    if (!hasMore || isLoading.current) return;
    isLoading.current = true;
    setLoading(true);
    setPages(pages + 1);
    // Lists often call `onEndReached` twice in a row. Ignore further calls until the next task of
    // the event loop.
    setTimeout(() => {
      isLoading.current = false;
      setLoading(false);
    });
  };

  return { data: page, loading, hasMore, loadMore };
}
