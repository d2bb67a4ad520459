import { useQuery, type QueryKey } from '@tanstack/react-query';
import { useMemo, useState } from 'react';

interface TagTabsInput {
  /** Stands for everything and comes first. */
  defaultTag: string;
  queryKey: QueryKey;
  queryFn: () => Promise<string[]>;
  enabled?: boolean;
}

/** Tags by which a list can be narrowed down, and the chosen one. */
export function useTagTabs({ defaultTag, queryKey, queryFn, enabled = true }: TagTabsInput) {
  const { data, isLoading, isFetching, refetch } = useQuery({ queryKey, queryFn, enabled });
  const tags = useMemo(
    () => [...new Set([defaultTag, ...(data ?? [])])].filter(Boolean),
    [defaultTag, data],
  );
  const [chosenTag, setActiveTag] = useState(defaultTag);
  return {
    tags,
    // The chosen one may be gone from the configuration.
    activeTag: tags.includes(chosenTag) ? chosenTag : defaultTag,
    setActiveTag,
    isLoadingTags: isLoading,
    isFetchingTags: isFetching,
    refetchTags: refetch,
  };
}
