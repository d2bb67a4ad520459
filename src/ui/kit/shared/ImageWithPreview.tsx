import { Image, type ImageProps } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TouchableOpacity, type GestureResponderEvent } from 'react-native';
import { ImagePreview } from './ImagePreview';

interface ImageWithPreviewProps extends ImageProps {
  /**
   * Whether a press opens the image. If false, the image ignores all touches, including long
   * presses.
   */
  previewable?: boolean;
  onLongPress?: (event: GestureResponderEvent) => void;
  /** Duration of a long press, in milliseconds. By default, the platform decides. */
  delayLongPress?: number;
}

/** An image that opens in full screen when pressed. Accepts all props of `Image`. */
export function ImageWithPreview({
  previewable = true,
  onLongPress,
  delayLongPress,
  ...image
}: ImageWithPreviewProps) {
  const { t } = useTranslation();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <TouchableOpacity
        accessibilityRole={previewable ? 'button' : 'image'}
        accessibilityLabel={image.accessibilityLabel ?? t('查看图片')}
        activeOpacity={0.9}
        disabled={!previewable}
        onPress={() => setIsOpen(true)}
        onLongPress={onLongPress}
        delayLongPress={delayLongPress}
      >
        <Image {...image} />
      </TouchableOpacity>
      {isOpen ? <ImagePreview source={image.source} onClose={() => setIsOpen(false)} /> : null}
    </>
  );
}
