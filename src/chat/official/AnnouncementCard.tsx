import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { splitAnnouncementContentParts, type AnnouncementItem } from '@/roles/official';
import { formatListTimestamp, ThemedText } from '@/ui/kit';

interface AnnouncementCardProps {
  item: AnnouncementItem;
  onPress: () => void;
}

/** An announcement in the list, with the date, the image and the start of the text. */
export function AnnouncementCard({ item, onPress }: AnnouncementCardProps) {
  const { t } = useTranslation();
  const { title, imageUrl, createdAt } = item;
  // Show links as plain text, because a press on the card opens the announcement.
  const summary = splitAnnouncementContentParts(item.summary)
    .map(({ value }) => value)
    .join('');
  return (
    <View className="gap-2.5">
      <ThemedText type="sm" className="text-center text-text/70">
        {formatListTimestamp(createdAt, t, useStartOfToday())}
      </ThemedText>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={[title, summary].filter(Boolean).join('\n')}
        className="rounded-[22px] bg-surface active:opacity-80"
        style={styles.card}
        onPress={onPress}
      >
        <View className="flex-1 justify-end overflow-hidden rounded-[22px]">
          {imageUrl ? (
            <Image
              source={imageUrl}
              contentFit="cover"
              accessibilityLabel=""
              style={StyleSheet.absoluteFill}
            />
          ) : (
            <LinearGradient
              colors={['#FFECF1', '#FBF9DF']}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 1 }}
              style={StyleSheet.absoluteFill}
            />
          )}
          {title || summary ? (
            <View className="gap-0.5 bg-surface/[.94] px-4 pb-3 pt-[11px]">
              {title ? (
                <Text
                  numberOfLines={1}
                  className="text-[16px] font-semibold leading-[22px] text-text"
                >
                  {title}
                </Text>
              ) : null}
              {summary ? (
                <Text numberOfLines={2} className="text-[13px] leading-[18px] text-text/70">
                  {summary}
                </Text>
              ) : null}
            </View>
          ) : null}
        </View>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { aspectRatio: 1.5, boxShadow: '0 1px 2px #5B2A3B0A, 0 6px 18px #5B2A3B14' },
});
