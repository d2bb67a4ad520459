import { ScrollView, Text, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Button, PINK_TEXT_CLASS } from '@/ui/kit';
import { FILTER_TABS, type FavoriteFilterKey } from './filterTabs';

interface FavoriteFiltersProps {
  active: FavoriteFilterKey;
  onChange: (key: FavoriteFilterKey) => void;
}

/**
 * How much taller the filters make the header, in points. The buttons, the padding and the border
 * below them take 49 points. The title above them has no bottom padding, which saves 8 points.
 */
export const HEADER_HEIGHT_ADDED_BY_FILTERS = 49 - 8;

const FILTER_CLASSES = 'min-h-8 justify-center rounded-full border px-[15px]';
const ACTIVE_CLASSES = 'border-primary/40 bg-[#FFFAFC] dark:bg-[#292627]';
const INACTIVE_CLASSES = 'border-transparent bg-[#F3F3F3] dark:bg-[#171717]';

export function FavoriteFilters({ active, onChange }: FavoriteFiltersProps) {
  const { t } = useTranslation();
  return (
    <ScrollView
      horizontal
      role="tablist"
      showsHorizontalScrollIndicator={false}
      className="grow-0"
      contentContainerClassName="gap-2 px-4 pb-1"
    >
      {FILTER_TABS.map(({ key, label, content }) => {
        const isActive = key === active;
        const change = () => {
          sensorTrack.click('collect_type_switch', { content_info: { content } });
          onChange(key);
        };
        return (
          <Button
            key={key}
            accessibilityRole="tab"
            accessibilityLabel={t(label)}
            aria-selected={isActive}
            className="min-h-11"
            onPress={isActive ? undefined : change}
          >
            <View className={cn(FILTER_CLASSES, isActive ? ACTIVE_CLASSES : INACTIVE_CLASSES)}>
              <Text
                className={cn(
                  'text-[14px] leading-5',
                  isActive ? cn('font-bold', PINK_TEXT_CLASS) : 'text-text/70',
                )}
              >
                {t(label)}
              </Text>
            </View>
          </Button>
        );
      })}
    </ScrollView>
  );
}
