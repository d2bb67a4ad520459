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
import { getRowLength, TopicCard } from './TopicCard';
import { TOPIC_COLORS, topicGround } from './topicLook';
import { TopicModal } from './TopicModal';
import { useTagTabs } from './useTagTabs';

const ALL_TOPICS = '全部話題';

/** The newest first, once all of them are there. */
const listTopics = (records: readonly TopicItem[], isWhole: boolean): TopicItem[] =>
  isWhole ? records.filter(({ status }) => status === 'ACTIVE').reverse() : [];

/** Opening lines to choose from, for a chat that needs a start. */
export function TopicPage() {
  const { tags, activeTag, setActiveTag, ...tagQuery } = useTagTabs({
    defaultTag: ALL_TOPICS,
    queryKey: [queryKeys.topicFilterTags],
    queryFn: getTopicTags,
  });
  const query = useInfiniteFetchAll({ queryKey: [queryKeys.topicList], fetcher: getTopicList });
  const [opened, setOpened] = useState<TopicItem>();

  const isWhole = query.isSuccess && !query.hasNextPage;
  const topics = useMemo(() => listTopics(query.list, isWhole), [query.list, isWhole]);
  const shown =
    activeTag === ALL_TOPICS ? topics : topics.filter((topic) => topic.tags?.includes(activeTag));
  const isLoading = tagQuery.isLoadingTags || (!isWhole && query.isFetching);

  const open = (topic: TopicItem) => {
    sensorTrack.click('topic_detail_click', {
      content_info: { id: String(topic.id), type: 'topic' },
    });
    setOpened(topic);
  };
  const refresh = () => {
    void tagQuery.refetchTags();
    void query.refetch();
  };

  return (
    <View className="flex-1">
      <Image
        source={topicGround}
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
          data={shown}
          keyExtractor={({ id }) => String(id)}
          renderItem={({ item }) => <TopicCard topic={item} onPress={open} />}
          getItemLayout={(_, index) => ({
            length: getRowLength(),
            offset: getRowLength() * index,
            index,
          })}
          refreshing={query.isFetching}
          onRefresh={refresh}
          ListEmptyComponent={<DiscoverRoleEmptyState textClassName="text-[#703346]" />}
        />
      )}
      <TopicModal topic={opened} onClose={() => setOpened(undefined)} />
    </View>
  );
}
