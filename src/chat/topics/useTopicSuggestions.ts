import { useMemo } from 'react';
import { queryKeys } from '@/core/query';
import { useInfiniteFetchAll } from '@/core/query/useInfiniteFetchAll';
import { getTopicTags } from '@/core/remote-config';
import { getTopicList, type TopicItem } from './topicApi';
import { useTagTabs } from './useTagTabs';

/** The name of the tab for all topics. Also used as the tab's id, because tabs have no ids. */
const ALL_TOPICS_LABEL = '全部話題';

/**
 * Returns the active topics, newest first. The server sends the oldest topics first. Returns an
 * empty list until all pages are loaded, because each further page could change the order.
 */
const getActiveTopics = (records: readonly TopicItem[], isComplete: boolean): TopicItem[] =>
  isComplete ? records.filter(({ status }) => status === 'ACTIVE').reverse() : [];

/**
 * Fetches the topics and their tags, and holds the selected tag. If the first request fails, there
 * are no topics. If a refresh fails, the earlier topics stay.
 */
export function useTopicSuggestions() {
  const { tags, activeTag, setActiveTag, isLoadingTags, refetchTags } = useTagTabs({
    defaultTag: ALL_TOPICS_LABEL,
    queryKey: [queryKeys.topicFilterTags],
    queryFn: getTopicTags,
  });
  const { list, hasNextPage, isFetching, refetch } = useInfiniteFetchAll({
    queryKey: [queryKeys.topicList],
    fetcher: getTopicList,
  });
  const isComplete = list.length > 0 && !hasNextPage;
  const topics = useMemo(() => getActiveTopics(list, isComplete), [list, isComplete]);
  return {
    topics:
      activeTag === ALL_TOPICS_LABEL
        ? topics
        : topics.filter((topic) => topic.tags?.includes(activeTag)),
    /** The tags by which the user can filter the topics. Undefined if there are no topics. */
    tags: topics.length > 0 ? tags : undefined,
    activeTag,
    selectTag: setActiveTag,
    isLoading: isLoadingTags || (!isComplete && isFetching),
    isRefreshing: isFetching,
    refresh() {
      void refetchTags();
      void refetch();
    },
  };
}
