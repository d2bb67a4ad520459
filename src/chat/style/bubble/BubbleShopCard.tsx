import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { StyleTile } from '../page/StyleTiles';
import type { BubbleShopItem } from './bubbleShopItem';
import { SampleBubble } from './SampleBubble';

interface BubbleShopCardProps {
  item: BubbleShopItem;
  isChosen: boolean;
  onPress: () => void;
}

export function BubbleShopCard({ item, isChosen, onPress }: BubbleShopCardProps) {
  const { t } = useTranslation();
  const sampleProps = { theme: item.themeKey, text: t('早安'), numberOfLines: 1 };
  return (
    <StyleTile
      name={item.name}
      badge={item.tags.includes('activity_limited') ? t('活动限定') : undefined}
      isChosen={isChosen}
      onPress={onPress}
    >
      <View className="absolute left-[11px] top-[11px] max-w-[100px]">
        <SampleBubble {...sampleProps} sender="role" />
      </View>
      <View className="absolute bottom-[11px] right-[11px] max-w-[100px]">
        <SampleBubble {...sampleProps} sender="user" />
      </View>
    </StyleTile>
  );
}
