import { Image } from 'expo-image';
import { Pressable, StyleSheet, View } from 'react-native';
import { TopicArrowIcon } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';
import { getTextScale } from '@/ui/theme/textScale';
import type { TopicItem } from './topicApi';
import { TOPIC_COLORS } from './topicStyle';

const cardBackgroundImage = require('../../../assets/images/topic-card-bcg.png') as number;

/** Returns the height of a card with three lines of text, in points. */
const getCardHeight = (): number => 78 + 72 * getTextScale();
const CARD_MARGIN = 16;
export const getTopicRowHeight = (): number => getCardHeight() + CARD_MARGIN;

interface TopicCardProps {
  topic: TopicItem;
  onPress: (topic: TopicItem) => void;
}

export const TopicCard = ({ topic, onPress }: TopicCardProps) => (
  <Pressable
    accessibilityRole="button"
    className="items-center justify-center overflow-hidden rounded-[20px] p-4 active:opacity-80"
    style={{ height: getCardHeight(), marginHorizontal: CARD_MARGIN, marginBottom: CARD_MARGIN }}
    onPress={() => onPress(topic)}
  >
    <Image
      source={cardBackgroundImage}
      contentFit="cover"
      accessibilityLabel=""
      style={StyleSheet.absoluteFill}
    />
    <ThemedText
      numberOfLines={3}
      className="text-center font-semibold"
      style={{ color: TOPIC_COLORS.title }}
    >
      {topic.content.replace(/\s+/g, ' ').trim()}
    </ThemedText>
    <View className="absolute bottom-3 right-3">
      <TopicArrowIcon />
    </View>
  </Pressable>
);
