import { Pressable, ScrollView, View, type StyleProp, type ViewStyle } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { ThemedText } from '../ThemedText';

interface TagClassNames {
  itemClassName?: string;
  textClassName?: string;
}

interface TagTabsProps extends TagClassNames {
  tags?: string[];
  activeTag?: string;
  onChange: (tag: string) => void;
  active?: TagClassNames;
  inactive?: TagClassNames;
  contentContainerStyle?: StyleProp<ViewStyle>;
}

const DEFAULT_ACTIVE_CLASS_NAMES: TagClassNames = {
  itemClassName: 'bg-primary/90',
  textClassName: 'font-medium text-white',
};

export function TagTabs({
  tags,
  activeTag,
  onChange,
  itemClassName = 'rounded-full bg-white/20 px-4 py-2',
  textClassName = 'text-text/60',
  active = DEFAULT_ACTIVE_CLASS_NAMES,
  inactive = {},
  contentContainerStyle,
}: TagTabsProps) {
  if (!tags?.length) return null;

  const choose = (tag: string) => {
    if (tag === activeTag) return;
    onChange(tag);
    sensorTrack.click('topic_category_switch', {
      content_info: { id: tag, type: 'topic_category' },
    });
  };

  return (
    <ScrollView
      horizontal
      accessibilityRole="tablist"
      showsHorizontalScrollIndicator={false}
      // Without this style, a long list below the tabs would compress them.
      style={{ flexGrow: 0, flexShrink: 0 }}
      contentContainerStyle={[
        { paddingHorizontal: 16, paddingVertical: 10, gap: 8 },
        contentContainerStyle,
      ]}
    >
      {tags.map((tag) => {
        const isActive = tag === activeTag;
        const state = isActive ? active : inactive;
        return (
          <Pressable
            key={tag}
            accessibilityRole="tab"
            aria-selected={isActive}
            className="min-h-11 justify-center rounded-full active:opacity-70"
            onPress={() => choose(tag)}
          >
            <View className={cn(itemClassName, state.itemClassName)}>
              <ThemedText className={cn(textClassName, state.textClassName)}>{tag}</ThemedText>
            </View>
          </Pressable>
        );
      })}
    </ScrollView>
  );
}
