import { Image, type ImageProps } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { cn } from '@/core/app';
import { useImageRetry } from './useImageRetry';

interface PictureProps extends Omit<ImageProps, 'style' | 'onError'> {
  /** Style of the box that the image fills. */
  style?: StyleProp<ViewStyle>;
  /** Class names of the box that the image fills, for example to change its background colour. */
  className?: string;
  /**
   * Whether to show an error message if the image cannot be loaded. Set this only if the box is
   * large enough for the message.
   */
  showsErrorText?: boolean;
}

/**
 * An image from the network. If loading fails, tries again, and shows a coloured box in the
 * meantime.
 */
export const Picture = (props: PictureProps) => (
  // The key resets the component's state, including the retries, when the image changes.
  <ImageWithRetry key={JSON.stringify(props.source)} {...props} />
);

function ImageWithRetry({ style, className, showsErrorText, ...image }: PictureProps) {
  const { t } = useTranslation();
  const { tries, hasFailed, fail } = useImageRetry();
  return (
    <View
      className={cn('items-center justify-center overflow-hidden bg-text/5', className)}
      style={style}
    >
      {hasFailed ? (
        showsErrorText && (
          <Text className="px-3 text-center text-[13px] leading-[18px] text-text/70">
            {t('图片加载失败')}
          </Text>
        )
      ) : (
        <Image
          contentFit="cover"
          cachePolicy="memory-disk"
          {...image}
          key={tries}
          style={StyleSheet.absoluteFill}
          onError={fail}
        />
      )}
    </View>
  );
}
