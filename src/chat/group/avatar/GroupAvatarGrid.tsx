import { Image } from 'expo-image';
import { useRef, type ComponentType, type Ref } from 'react';
import { View, type DimensionValue } from 'react-native';
import type { ImageSource, PositionedImage } from '@/platform/view-capture';
import { useImageRetry } from '@/ui/kit/shared/useImageRetry';
import { APP_ICON, toImageSource, type GroupAvatarItem } from './avatarItems';
import { GROUP_AVATAR_SIZE, layOutAvatarImages } from './layOutAvatarImages';

/** Renders one avatar. Must fill its parent, and call `onLoad` or `onError`. */
type AvatarImageComponent = ComponentType<{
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
  ImageComponent: AvatarImageComponent;
  onLoadEnd?: () => void;
}

const toPercent = (fraction: number): DimensionValue => `${fraction * 100}%`;

/**
 * Renders one avatar of the grid. While the avatar cannot be loaded, shows the app's icon instead.
 * `onLoadEnd` is called once, when the avatar or the icon has loaded.
 */
function AvatarTile({ image, ImageComponent, onLoadEnd }: AvatarTileProps) {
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
    // If even the app's icon fails to load, there is no other image to try, so report that loading
    // has finished.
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

interface GroupAvatarGridProps {
  items: readonly GroupAvatarItem[];
  size?: number;
  /**
   * Called once for each visible avatar (at most four), when the avatar has loaded or the app's
   * icon has replaced a broken avatar. If `items` is empty, called once, for the app's icon.
   */
  onTileLoadEnd?: () => void;
  /** Defaults to the app's usual image component. */
  ImageComponent?: AvatarImageComponent;
  /**
   * A ref to the square grid, from which an image file can be created. On the screen, the grid is
   * clipped to a circle.
   */
  ref?: Ref<View>;
}

/**
 * Renders up to four avatars in a circle. Lays the avatars out at a fixed size and then scales the
 * result to `size`, so that small avatars also have small gaps.
 */
export function GroupAvatarGrid({
  items,
  size = 48,
  onTileLoadEnd,
  ImageComponent = DefaultAvatarImage,
  ref,
}: GroupAvatarGridProps) {
  const sources = items.length > 0 ? items.map(toImageSource) : [APP_ICON];
  return (
    <View className="overflow-hidden" style={{ width: size, height: size, borderRadius: size / 2 }}>
      <View
        ref={ref}
        collapsable={false}
        className="bg-white"
        style={{
          width: GROUP_AVATAR_SIZE,
          height: GROUP_AVATAR_SIZE,
          transform: [{ scale: size / GROUP_AVATAR_SIZE }],
          transformOrigin: 'top left',
        }}
      >
        {layOutAvatarImages(sources).map((image, index) => (
          <AvatarTile
            // A new avatar gets a new key, which mounts a new tile. Otherwise the tile would keep
            // the error state of the old avatar.
            key={`${index} ${JSON.stringify(image.source)}`}
            image={image}
            ImageComponent={ImageComponent}
            onLoadEnd={onTileLoadEnd}
          />
        ))}
      </View>
    </View>
  );
}
