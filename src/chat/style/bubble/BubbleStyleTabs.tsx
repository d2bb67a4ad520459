import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText } from '@/ui/kit';

/** The tabs of the screen for bubble styles. `label` is a translation key. */
export const BUBBLE_STYLE_TABS = [
  { key: 'shop', label: '气泡商店' },
  { key: 'custom', label: '自定义气泡' },
] as const;

export type BubbleStyleTab = (typeof BUBBLE_STYLE_TABS)[number]['key'];

interface BubbleStyleTabsProps {
  active: BubbleStyleTab;
  onPress: (tab: BubbleStyleTab) => void;
}

export function BubbleStyleTabs({ active, onPress }: BubbleStyleTabsProps) {
  const { t } = useTranslation();
  return (
    <View role="tablist" className="flex-row px-4">
      {BUBBLE_STYLE_TABS.map(({ key, label }) => {
        const isActive = key === active;
        return (
          <Pressable
            key={key}
            accessibilityRole="tab"
            aria-selected={isActive}
            className="min-h-11 flex-1 items-center justify-center gap-1.5"
            onPress={() => onPress(key)}
          >
            <ThemedText
              type="moment"
              color={isActive ? '#FF9CBE' : undefined}
              className={cn('text-center', isActive ? 'font-semibold' : 'opacity-60')}
            >
              {t(label)}
            </ThemedText>
            <View className={cn('h-[3px] w-6 rounded-full', isActive && 'bg-[#FF9CBE]')} />
          </Pressable>
        );
      })}
    </View>
  );
}
