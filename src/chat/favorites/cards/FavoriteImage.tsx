import { StyleSheet, View, type ImageStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ImageWithPreview, ThemedText, useImageRetry } from '@/ui/kit';

interface FavoriteImageProps {
  uri: string;
  style: Pick<ImageStyle, 'width' | 'height' | 'borderRadius'>;
  onLongPress?: () => void;
}

/** The image of a favourite. If the image cannot be loaded, shows a message instead. */
export function FavoriteImage({ uri, style, onLongPress }: FavoriteImageProps) {
  const { t } = useTranslation();
  const { tries, hasFailed, fail } = useImageRetry();
  const { width, height } = style;
  return (
    <View style={[styles.place, style]} className="bg-text/5">
      {hasFailed ? (
        <ThemedText type="sm" className="px-3 text-center text-text/70">
          {t('图片加载失败')}
        </ThemedText>
      ) : (
        <ImageWithPreview
          key={tries}
          source={uri}
          style={{ width, height }}
          contentFit="cover"
          onError={fail}
          onLongPress={onLongPress}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  place: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
