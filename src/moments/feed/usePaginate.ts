import { useMemo, useRef, useState } from 'react';

/**
 * Shows a list from its end, one page more with each call of `loadMore`. A new list, or another
 * size of the pages, begins with the last page again.
 */
export function usePaginate<Item>({ data }: { data: readonly Item[] }, pageSize = 20) {
  const [shown, setShown] = useState({ data, pageSize, pages: 1 });
  const [loading, setLoading] = useState(false);
  const isLoading = useRef(false);
  const isCurrent = shown.data === data && shown.pageSize === pageSize;
  const pages = isCurrent ? shown.pages : 1;
  const page = useMemo(() => data.slice(-pages * pageSize), [data, pages, pageSize]);
  const hasMore = data.length > pages * pageSize;

  const loadMore = () => {
    if (!hasMore || isLoading.current) return;
    isLoading.current = true;
    setLoading(true);
    setShown({ data, pageSize, pages: pages + 1 });
    setTimeout(() => {
      isLoading.current = false;
      setLoading(false);
    });
  };

  return { data: page, loading, hasMore, loadMore };
}
