import { Image } from 'expo-image';
import { type ComponentType, type Ref } from 'react';
import { View, type DimensionValue } from 'react-native';
import type { ImageSource, ViewImage } from '@/platform/view-capture';
import { useImageRetry } from '@/ui/kit/shared/useImageRetry';
import { APP_ICON, toImageSource, type AvatarItem } from './avatarItems';
import { GROUP_AVATAR_SIZE, layOutImages } from './layOutImages';

/** Renders one avatar of the grid. It fills its tile. */
type ImageComponent = ComponentType<{
  source: ImageSource;
  onLoad?: () => void;
  onError: () => void;
}>;

const DefaultImage: ImageComponent = (props) => (
  <Image
    {...props}
    style={{ width: '100%', height: '100%' }}
    contentFit="cover"
    cachePolicy="memory-disk"
    accessibilityLabel=""
  />
);

interface TileProps {
  tile: ViewImage;
  ImageComponent: ImageComponent;
  onLoadEnd?: () => void;
}

const toPercent = (fraction: number): DimensionValue => `${fraction * 100}%`;

function Tile({ tile, ImageComponent, onLoadEnd }: TileProps) {
  const { source, left, top, width, height } = tile;
  const { tries, isBroken, fail } = useImageRetry();
  const shown = isBroken ? APP_ICON : source;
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
      <ImageComponent
        key={tries}
        source={shown}
        onLoad={onLoadEnd}
        onError={() => (shown === APP_ICON ? onLoadEnd?.() : fail())}
      />
    </View>
  );
}

interface GroupAvatarGridProps {
  items: readonly AvatarItem[];
  size?: number;
  /** Called once for each avatar, when it has loaded or was replaced by the app's icon. */
  onTileLoadEnd?: () => void;
  /** Renders each avatar. The default is the app's usual image component. */
  ImageComponent?: ImageComponent;
  /** The square grid, before it is clipped to a circle. */
  ref?: Ref<View>;
}

/**
 * Renders up to four avatars in a circle. The grid has a fixed size and is scaled, so that the gaps
 * between the avatars shrink with it.
 */
export function GroupAvatarGrid({
  items,
  size = 48,
  onTileLoadEnd,
  ImageComponent = DefaultImage,
  ref,
}: GroupAvatarGridProps) {
  const tiles = layOutImages(items.length > 0 ? items.map(toImageSource) : [APP_ICON]);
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
        {tiles.map((picture, index) => (
          <Tile
            key={`${index} ${JSON.stringify(picture.source)}`}
            tile={picture}
            ImageComponent={ImageComponent}
            onLoadEnd={onTileLoadEnd}
          />
        ))}
      </View>
    </View>
  );
}
