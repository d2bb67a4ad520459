import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button, PINK_TEXT_CLASS } from '@/ui/kit';

interface CoverImageControlProps {
  position: number;
  /** The number of images, without the card for adding images. */
  count: number;
  height: number;
  onSetCover: () => void;
}

/**
 * Shows a label if the centred image is the cover, and otherwise a button that makes it the cover.
 * Shows nothing while the card for adding images is centred.
 */
export function CoverImageControl({ position, count, height, onSetCover }: CoverImageControlProps) {
  const { t } = useTranslation();
  return (
    <View className="items-center justify-center" style={{ height }}>
      {position >= count ? null : position === 0 ? (
        <Text className="text-[14px] leading-5 text-text/70">{t('当前为首图')}</Text>
      ) : (
        <Button
          text={t('设置为首图')}
          hitSlop={7}
          className="touch-target h-[34px] overflow-visible rounded-full bg-[#FFE3EB] px-4 dark:bg-[#372A2E]"
          textClassName={`text-[14px] ${PINK_TEXT_CLASS}`}
          onPress={onSetCover}
        />
      )}
    </View>
  );
}
