import { Image } from 'expo-image';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import {
  DiscoverRoleEmptyState,
  Navbar,
  TagTabs,
  ThemedActivityIndicator,
  ThemedText,
} from '@/ui/kit';
import type { TopicItem } from './topicApi';
import { getTopicRowHeight, TopicCard } from './TopicCard';
import { TOPIC_COLOR_CLASSES, TOPIC_COLORS, topicBackgroundImage } from './topicStyle';
import { TopicModal } from './TopicModal';
import { useTopicSuggestions } from './useTopicSuggestions';

/**
 * A page with topics, which are ready-made messages that start a conversation. Its texts are in
 * Chinese for all users, because the topics are in Chinese.
 */
export function TopicPage() {
  const { topics, tags, activeTag, selectTag, isLoading, isRefreshing, refresh } =
    useTopicSuggestions();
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
          textClassName={TOPIC_COLOR_CLASSES.tag}
          active={{
            itemClassName: TOPIC_COLOR_CLASSES.activeTag,
            textClassName: 'font-medium text-white',
          }}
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
          // There are always topics, so an empty list means that a request has failed. By default,
          // this component shows a network error, and asks the user to refresh the list.
          ListEmptyComponent={
            <DiscoverRoleEmptyState textClassName={TOPIC_COLOR_CLASSES.emptyState} />
          }
        />
      )}
      <TopicModal topic={openTopic} onClose={() => setOpenTopic(undefined)} />
    </View>
  );
}
