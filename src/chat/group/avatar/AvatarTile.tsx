import { Image } from 'expo-image';
import { useRef, type ComponentType } from 'react';
import { View, type DimensionValue } from 'react-native';
import type { ImageSource, PositionedImage } from '@/platform/view-capture';
import { useImageRetry } from '@/ui/kit/shared/useImageRetry';
import { APP_ICON } from './avatarItems';

/** Renders one avatar. Must fill its parent, and call `onLoad` or `onError`. */
export type AvatarImageComponent = ComponentType<{
  source: ImageSource;
  onLoad: () => void;
  onError: () => void;
}>;

const DefaultAvatarImage: AvatarImageComponent = (props) => (
  <Image
    {...props}
    style={{ width: '100%', height: '100%' }}
    contentFit="cover"
    cachePolicy="memory-disk"
    accessibilityLabel=""
  />
);

interface AvatarTileProps {
  /** The image to render, with its position and size as fractions of the grid. */
  image: PositionedImage;
  ImageComponent?: AvatarImageComponent;
  onLoadEnd?: () => void;
}

const toPercent = (fraction: number): DimensionValue => `${fraction * 100}%`;

/**
 * Renders one avatar of a group's avatar. While the avatar cannot be loaded, shows the app's icon
 * instead. `onLoadEnd` is called once, when the avatar or the icon has loaded.
 */
export function AvatarTile({
  image,
  ImageComponent = DefaultAvatarImage,
  onLoadEnd,
}: AvatarTileProps) {
  const { source, left, top, width, height } = image;
  const { tries, isBroken, fail } = useImageRetry();
  const shownSource = isBroken ? APP_ICON : source;
  const hasEnded = useRef(false);

  const endLoading = () => {
    // If the avatar fails to load, `onLoad` fires for the app's icon, and again if a retry loads
    // the avatar. Call `onLoadEnd` only the first time.
    if (hasEnded.current) return;
    hasEnded.current = true;
    onLoadEnd?.();
  };
  const handleError = () => {
    // If even the app's icon fails to load, there is no other image to try.
    if (shownSource === APP_ICON) endLoading();
    else fail();
  };
  return (
    <View
      className="absolute overflow-hidden bg-surface-muted"
      style={{
        left: toPercent(left),
        top: toPercent(top),
        width: toPercent(width),
        height: toPercent(height),
      }}
    >
      <ImageComponent key={tries} source={shownSource} onLoad={endLoading} onError={handleError} />
    </View>
  );
}
