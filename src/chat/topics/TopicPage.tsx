import { Image } from 'expo-image';
import { useMemo, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { queryKeys } from '@/core/query';
import { useInfiniteFetchAll } from '@/core/query/useInfiniteFetchAll';
import { getTopicTags } from '@/core/remote-config';
import {
  DiscoverRoleEmptyState,
  Navbar,
  TagTabs,
  ThemedActivityIndicator,
  ThemedText,
} from '@/ui/kit';
import { getTopicList, type TopicItem } from './topicApi';
import { getTopicRowHeight, TopicCard } from './TopicCard';
import { TOPIC_COLORS, topicBackgroundImage } from './topicStyle';
import { TopicModal } from './TopicModal';
import { useTagTabs } from './useTagTabs';

/** The tab for all topics. Tabs have no ids, so the text also identifies the tab. */
const ALL_TOPICS = '全部話題';

/**
 * Returns the active topics, newest first. The server sends the oldest topics first. Returns an
 * empty list until all pages are loaded, because each further page could change the order.
 */
const getActiveTopics = (records: readonly TopicItem[], isComplete: boolean): TopicItem[] =>
  isComplete ? records.filter(({ status }) => status === 'ACTIVE').reverse() : [];

/**
 * Fetches the topics and their tags, and holds the selected tag. Has no error state: after a failed
 * request, there are no topics.
 */
function useTopics() {
  const { tags, activeTag, setActiveTag, isLoadingTags, refetchTags } = useTagTabs({
    defaultTag: ALL_TOPICS,
    queryKey: [queryKeys.topicFilterTags],
    queryFn: getTopicTags,
  });
  const { list, isSuccess, hasNextPage, isFetching, refetch } = useInfiniteFetchAll({
    queryKey: [queryKeys.topicList],
    fetcher: getTopicList,
  });
  const isComplete = isSuccess && !hasNextPage;
  const topics = useMemo(() => getActiveTopics(list, isComplete), [list, isComplete]);
  return {
    /** The topics with the selected tag. Empty if not all topics could be loaded. */
    topics:
      activeTag === ALL_TOPICS ? topics : topics.filter((topic) => topic.tags?.includes(activeTag)),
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

/**
 * A page with topics, which are ready-made messages that start a conversation. Its texts are in
 * Chinese for all users, because the topics are in Chinese.
 */
export function TopicPage() {
  const { topics, tags, activeTag, selectTag, isLoading, isRefreshing, refresh } = useTopics();
  const [openTopic, setOpenTopic] = useState<TopicItem>();

  const showTopic = (topic: TopicItem) => {
    sensorTrack.click('topic_detail_click', {
      content_info: { id: String(topic.id), type: 'topic' },
    });
    setOpenTopic(topic);
  };

  return (
    <View className="flex-1">
      <Image
        source={topicBackgroundImage}
        contentFit="cover"
        accessibilityLabel=""
        style={StyleSheet.absoluteFill}
      />
      <Navbar
        transparent
        title="話匣子"
        titleColor={TOPIC_COLORS.title}
        backIconColor={TOPIC_COLORS.back}
      />
      {tags ? (
        <TagTabs
          tags={tags}
          activeTag={activeTag}
          onChange={selectTag}
          itemClassName="rounded-full bg-white/40 px-4 py-2"
          textClassName="text-[#703446]/60"
          active={{ itemClassName: 'bg-[#FE6F9E]', textClassName: 'font-medium text-white' }}
        />
      ) : null}
      {isLoading ? (
        <View className="flex-1 items-center justify-center gap-3 pb-24">
          <ThemedActivityIndicator size="large" color={TOPIC_COLORS.text} />
          <ThemedText style={{ color: TOPIC_COLORS.text }}>載入中...</ThemedText>
        </View>
      ) : (
        <FlatList
          className="flex-1"
          contentContainerClassName="grow pb-4 pt-1"
          data={topics}
          keyExtractor={({ id }) => String(id)}
          renderItem={({ item }) => <TopicCard topic={item} onPress={showTopic} />}
          getItemLayout={(_, index) => ({
            length: getTopicRowHeight(),
            offset: getTopicRowHeight() * index,
            index,
          })}
          refreshing={isRefreshing}
          onRefresh={refresh}
          // If there are no topics, a request has failed. This text asks the user to refresh, which
          // repeats the requests.
          ListEmptyComponent={<DiscoverRoleEmptyState textClassName="text-[#703346]" />}
        />
      )}
      <TopicModal topic={openTopic} onClose={() => setOpenTopic(undefined)} />
    </View>
  );
}
