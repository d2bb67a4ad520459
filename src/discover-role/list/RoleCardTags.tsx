import { Text, View } from 'react-native';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

const TEXT_COLORS = { light: '#C2416B', dark: '#FFB3CC' };

export function RoleCardTags({ tags }: { tags: string[] }) {
  const { colorScheme } = useTheme();
  if (tags.length === 0) return null;
  const backgroundColor = FIGMA_COLOR_TOKENS[colorScheme].greyPink;
  return (
    <View className="mt-2.5 flex-row flex-wrap justify-end gap-1.5">
      {tags.map((tag, index) => (
        <View
          key={`${index} ${tag}`}
          className="min-h-6 max-w-full justify-center rounded-full px-2.5"
          style={{ backgroundColor }}
        >
          <Text
            numberOfLines={1}
            className="text-[12px]"
            style={{ color: TEXT_COLORS[colorScheme] }}
          >
            # {tag}
          </Text>
        </View>
      ))}
    </View>
  );
}
