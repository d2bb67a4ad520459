import { useQuery, type QueryKey } from '@tanstack/react-query';
import { useMemo, useState } from 'react';

interface TagTabsOptions {
  /** The first tag, which selects all items. */
  defaultTag: string;
  queryKey: QueryKey;
  queryFn: () => Promise<string[]>;
  enabled?: boolean;
}

/** Loads the tags that filter a list, and holds the selected one. */
export function useTagTabs({ defaultTag, queryKey, queryFn, enabled = true }: TagTabsOptions) {
  const { data, isLoading, isFetching, refetch } = useQuery({ queryKey, queryFn, enabled });
  const tags = useMemo(
    () => [...new Set([defaultTag, ...(data ?? [])])].filter(Boolean),
    [defaultTag, data],
  );
  const [chosenTag, setActiveTag] = useState(defaultTag);
  return {
    tags,
    // The server may have removed the chosen tag.
    activeTag: tags.includes(chosenTag) ? chosenTag : defaultTag,
    setActiveTag,
    isLoadingTags: isLoading,
    isFetchingTags: isFetching,
    refetchTags: refetch,
  };
}
