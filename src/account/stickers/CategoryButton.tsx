import { useTranslation } from 'react-i18next';
import type { StickerCategory } from '@/ai/stickers';
import { cn } from '@/core/app';
import { Button, DANGER_TEXT, GradientButton } from '@/ui/kit';
import { useStickerCategory } from './useStickerCategory';

const PILL = 'h-8 min-w-[76px] rounded-full px-3 py-0';
const LABEL = 'text-[14px] leading-5';
const GREY = ['#CBCBCB33', '#CBCBCB33'] as const;
/** The pill is lower than a finger is wide. */
const SLOP = { top: 6, bottom: 6 };

/** Adds a category or removes it. With `isQuiet` the way to remove it only tells that it is there. */
export function CategoryButton({
  category,
  isQuiet = false,
}: {
  category: StickerCategory;
  isQuiet?: boolean;
}) {
  const { t } = useTranslation();
  const { isAdded, canAdd, add, remove } = useStickerCategory(category);

  if (!isAdded) {
    return (
      <GradientButton
        text={t('添加')}
        disabled={!canAdd}
        disabledGradientColors={GREY}
        hitSlop={SLOP}
        className={PILL}
        textClassName={`${LABEL} font-medium`}
        onPress={add}
      />
    );
  }
  return (
    <Button
      text={isQuiet ? t('已添加') : t('移除')}
      hitSlop={SLOP}
      className={cn(
        PILL,
        'touch-target overflow-visible border',
        isQuiet ? 'border-text/20' : 'border-danger',
      )}
      textClassName={cn(LABEL, isQuiet ? 'text-text/70' : DANGER_TEXT)}
      onPress={remove}
    />
  );
}
