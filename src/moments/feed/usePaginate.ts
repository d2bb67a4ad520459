import { useMemo, useRef, useState } from 'react';

/**
 * Returns the last items of a list, which are the newest. Each call of `loadMore` adds a page of
 * older items. The pages stay when the list changes.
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
    // Lists often report their end twice in a row, so ignore further calls until the next task.
    setTimeout(() => {
      isLoading.current = false;
      setLoading(false);
    });
  };

  return { data: page, loading, hasMore, loadMore };
}
