import { Image, type ImageProps } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { cn } from '@/core/app';
import { usePictureTries } from './usePictureTries';

interface PictureProps extends Omit<ImageProps, 'style' | 'onError'> {
  /** Of the place, which the picture fills. */
  style?: StyleProp<ViewStyle>;
  /** Gives the place another ground than the usual one. */
  className?: string;
  /** For places with room for words. */
  tellsFailure?: boolean;
}

/**
 * A picture from elsewhere. Its place has a ground at once, and keeps it while the picture is on its
 * way, or is tried again.
 */
export const Picture = (props: PictureProps) => (
  // Another picture begins anew, with tries of its own.
  <TriedPicture key={JSON.stringify(props.source)} {...props} />
);

function TriedPicture({ style, className, tellsFailure, ...image }: PictureProps) {
  const { t } = useTranslation();
  const { tries, hasFailed, fail } = usePictureTries();
  return (
    <View
      className={cn('items-center justify-center overflow-hidden bg-text/5', className)}
      style={style}
    >
      {hasFailed ? (
        tellsFailure && (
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
