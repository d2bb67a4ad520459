import { useTranslation } from 'react-i18next';
import type { StickerCategory } from '@/ai/stickers';
import { cn } from '@/core/app';
import { Button, DANGER_TEXT_CLASS, GradientButton } from '@/ui/kit';
import { useAddOrRemoveStickerCategory } from './useAddOrRemoveStickerCategory';

const BUTTON_CLASS = 'h-8 min-w-[76px] rounded-full px-3 py-0';
const LABEL_CLASS = 'text-[14px] leading-5';
const DISABLED_COLORS = ['#CBCBCB33', '#CBCBCB33'] as const;
/** Enlarges the touch area, because the button itself is smaller than the recommended minimum. */
const HIT_SLOP = { top: 6, bottom: 6 };

/**
 * A button that adds a category of stickers to the user's collection, or removes it. With
 * `isQuiet`, added categories have a grey button "Added" instead of a red button "Remove".
 */
export function StickerCategoryButton({
  category,
  isQuiet = false,
}: {
  category: StickerCategory;
  isQuiet?: boolean;
}) {
  const { t } = useTranslation();
  const { isAdded, canAdd, add, remove } = useAddOrRemoveStickerCategory(category);

  if (!isAdded) {
    return (
      <GradientButton
        text={t('添加')}
        disabled={!canAdd}
        disabledGradientColors={DISABLED_COLORS}
        hitSlop={HIT_SLOP}
        className={BUTTON_CLASS}
        textClassName={`${LABEL_CLASS} font-medium`}
        onPress={add}
      />
    );
  }
  return (
    <Button
      text={isQuiet ? t('已添加') : t('移除')}
      hitSlop={HIT_SLOP}
      className={cn(
        BUTTON_CLASS,
        'touch-target overflow-visible border',
        isQuiet ? 'border-text/20' : 'border-danger',
      )}
      textClassName={cn(LABEL_CLASS, isQuiet ? 'text-text/70' : DANGER_TEXT_CLASS)}
      onPress={remove}
    />
  );
}
