import { Pressable, Text, View } from 'react-native';
import type { StickerCategory } from '@/ai/stickers';
import { Picture } from '@/ui/kit';
import { StickerCategoryButton } from './StickerCategoryButton';

export const StickerCategoryItem = ({
  category,
  onPress,
}: {
  category: StickerCategory;
  onPress: () => void;
}) => (
  <View className="flex-row items-center rounded-[20px] bg-surface pr-3.5">
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={category.name}
      onPress={onPress}
      className="min-w-0 flex-1 flex-row items-center gap-3.5 rounded-[20px] p-3"
    >
      <Picture
        source={category.image}
        accessibilityLabel=""
        style={{ width: 60, height: 60, borderRadius: 15 }}
      />
      <Text numberOfLines={2} className="shrink text-[16px] font-medium leading-[22px] text-text">
        {category.name}
      </Text>
    </Pressable>
    <StickerCategoryButton category={category} />
  </View>
);
