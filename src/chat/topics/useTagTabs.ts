import { useQuery, type QueryKey } from '@tanstack/react-query';
import { useMemo, useState } from 'react';

interface TagTabsOptions {
  /** The tag that selects all items. Always the first tag. */
  defaultTag: string;
  queryKey: QueryKey;
  queryFn: () => Promise<string[]>;
  enabled?: boolean;
}

/** Fetches the tags that filter a list, and holds the selected tag. */
export function useTagTabs({ defaultTag, queryKey, queryFn, enabled = true }: TagTabsOptions) {
  const { data, isLoading, isFetching, refetch } = useQuery({ queryKey, queryFn, enabled });
  const tags = useMemo(
    () => [...new Set([defaultTag, ...(data ?? [])])].filter(Boolean),
    [defaultTag, data],
  );
  const [chosenTag, setActiveTag] = useState(defaultTag);
  return {
    tags,
    // Select the default tag if the server has removed the chosen tag.
    activeTag: tags.includes(chosenTag) ? chosenTag : defaultTag,
    setActiveTag,
    isLoadingTags: isLoading,
    isFetchingTags: isFetching,
    refetchTags: refetch,
  };
}
