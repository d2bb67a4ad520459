/*
 * Offers the genders as a radio group in which at most one button is selected. The component keeps
 * no state: a press calls `onChange`, and the selection moves when the new `value` comes back.
 */
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import type { Gender } from '@/model';
import { Button, useAppWidth } from '@/ui/kit';

/**
 * The buttons appear in this order. The labels are translation keys, so they go through `t` when
 * rendered.
 */
const GENDERS: [gender: Gender, label: string][] = [
  ['other', '其他'],
  ['female', '女'],
  ['male', '男'],
];

/**
 * Below this width, the buttons get smaller gaps and padding and lose their minimum width. A width
 * of exactly 360 still gets the normal layout.
 */
const NARROW_SCREEN_WIDTH = 360;

interface GenderButtonsProps {
  /**
   * If undefined, no button is selected.
   */
  value?: Gender;
  onChange: (gender: Gender) => void;
}

export function GenderButtons({ value, onChange }: GenderButtonsProps) {
  const { t } = useTranslation();
  const isNarrow = useAppWidth() < NARROW_SCREEN_WIDTH;
  return (
    <View
      role="radiogroup"
      aria-label={t('性别')}
      className={cn('ml-auto flex-row py-1', isNarrow ? 'gap-1' : 'gap-2')}
    >
      {GENDERS.map(([gender, label]) => {
        const isSelected = gender === value;
        return (
          <Button
            key={gender}
            accessibilityRole="radio"
            aria-checked={isSelected}
            text={t(label)}
            hitSlop={{ top: 5, bottom: 5 }}
            className={cn(
              'touch-target h-[34px] overflow-visible rounded-full border',
              isNarrow ? 'px-2' : 'min-w-[60px] px-3.5',
              isSelected ? 'border-primary bg-primary/50' : 'border-transparent bg-surface-muted',
            )}
            textClassName={cn('text-[14px] leading-5', isSelected ? 'text-text' : 'text-text/70')}
            onPress={() => onChange(gender)}
          />
        );
      })}
    </View>
  );
}
