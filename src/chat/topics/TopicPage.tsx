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

const ALL_TOPICS = '全部話題';

/**
 * Returns the active topics, newest first. Returns an empty list until all pages are loaded,
 * because each further page could change the order.
 */
const getActiveTopics = (records: readonly TopicItem[], isComplete: boolean): TopicItem[] =>
  isComplete ? records.filter(({ status }) => status === 'ACTIVE').reverse() : [];

/** A page with topics, which are ready-made messages that start a conversation. */
export function TopicPage() {
  const { tags, activeTag, setActiveTag, ...tagQuery } = useTagTabs({
    defaultTag: ALL_TOPICS,
    queryKey: [queryKeys.topicFilterTags],
    queryFn: getTopicTags,
  });
  const topicsQuery = useInfiniteFetchAll({
    queryKey: [queryKeys.topicList],
    fetcher: getTopicList,
  });
  const [openTopic, setOpenTopic] = useState<TopicItem>();

  const isComplete = topicsQuery.isSuccess && !topicsQuery.hasNextPage;
  const topics = useMemo(
    () => getActiveTopics(topicsQuery.list, isComplete),
    [topicsQuery.list, isComplete],
  );
  const visibleTopics =
    activeTag === ALL_TOPICS ? topics : topics.filter((topic) => topic.tags?.includes(activeTag));
  const isLoading = tagQuery.isLoadingTags || (!isComplete && topicsQuery.isFetching);

  const showTopic = (topic: TopicItem) => {
    sensorTrack.click('topic_detail_click', {
      content_info: { id: String(topic.id), type: 'topic' },
    });
    setOpenTopic(topic);
  };
  const refresh = () => {
    void tagQuery.refetchTags();
    void topicsQuery.refetch();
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
      {topics.length > 0 ? (
        <TagTabs
          tags={tags}
          activeTag={activeTag}
          onChange={setActiveTag}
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
          data={visibleTopics}
          keyExtractor={({ id }) => String(id)}
          renderItem={({ item }) => <TopicCard topic={item} onPress={showTopic} />}
          getItemLayout={(_, index) => ({
            length: getTopicRowHeight(),
            offset: getTopicRowHeight() * index,
            index,
          })}
          refreshing={topicsQuery.isFetching}
          onRefresh={refresh}
          ListEmptyComponent={<DiscoverRoleEmptyState textClassName="text-[#703346]" />}
        />
      )}
      <TopicModal topic={openTopic} onClose={() => setOpenTopic(undefined)} />
    </View>
  );
}
