import type { ImageContentFit } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Text, View, type DimensionValue } from 'react-native';
import type { MomentItem } from '@/model';
import { ResetSvg } from '@/ui/icons';
import { Button, ImageWithPreview, useImageRetry } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { addMissingImageSize, getMomentImageUri } from '../store';

interface UploadedMomentImageProps {
  moment: MomentItem;
  size: { width: DimensionValue; height?: number; aspectRatio?: number };
  contentFit: ImageContentFit;
}

/** The image of a post. If the image cannot be loaded, shows a button to try again. */
export function UploadedMomentImage({ moment, size, contentFit }: UploadedMomentImageProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { tries, hasFailed, fail, tryAgain } = useImageRetry();
  return (
    <View className="overflow-hidden rounded-2xl bg-surface-muted" style={size}>
      {hasFailed ? (
        <Button className="h-full w-full gap-2 px-4" onPress={tryAgain}>
          <ResetSvg size={20} color={rgbToHex(colors.textMuted)} />
          <Text className="shrink text-[13px] leading-[18px] text-text/70">
            {t('加载失败，点击重试')}
          </Text>
        </Button>
      ) : (
        <ImageWithPreview
          key={tries}
          source={getMomentImageUri(moment.image)}
          style={size}
          contentFit={contentFit}
          cachePolicy="memory-disk"
          priority="high"
          transition={0}
          onError={fail}
          onLoad={({ source }) => addMissingImageSize(moment, source)}
        />
      )}
    </View>
  );
}
