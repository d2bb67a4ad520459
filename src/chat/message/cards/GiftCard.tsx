import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { GIFT_IMAGE_RATIOS } from '@/ui/gifts';
import { ThemedText } from '@/ui/kit';
import { PressableCard } from './PressableCard';

interface GiftCardProps {
  image: number;
  caption: string;
  onPress?: () => void;
}

export const GiftCard = ({ image, caption, onPress }: GiftCardProps) => (
  <PressableCard label={caption} style={styles.card} onPress={onPress}>
    <Image
      source={image}
      style={StyleSheet.absoluteFill}
      contentFit="contain"
      accessibilityLabel=""
    />
    <View pointerEvents="none" className="absolute inset-x-0 bottom-[3px] items-center px-2">
      <ThemedText type="xs" numberOfLines={1} color="#ffffff">
        {caption}
      </ThemedText>
    </View>
  </PressableCard>
);

const styles = StyleSheet.create({
  card: {
    width: 200,
    aspectRatio: GIFT_IMAGE_RATIOS.message,
    borderRadius: 12,
    overflow: 'hidden',
  },
});
