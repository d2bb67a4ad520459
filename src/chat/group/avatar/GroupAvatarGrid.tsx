import { Image } from 'expo-image';
import { type ComponentType, type Ref } from 'react';
import { View, type DimensionValue } from 'react-native';
import type { PictureSource, ViewPicture } from '@/platform/view-capture';
import { usePictureTries } from '@/ui/kit/shared/usePictureTries';
import { appIcon, toPicture, type AvatarItem } from './avatarItems';
import { GRID_SIZE, layPictures } from './layPictures';

/** What draws one face, over the whole of its place. */
type Picture = ComponentType<{
  source: PictureSource;
  onLoad?: () => void;
  onError: () => void;
}>;

const ShownPicture: Picture = (props) => (
  <Image
    {...props}
    style={{ width: '100%', height: '100%' }}
    contentFit="cover"
    cachePolicy="memory-disk"
    accessibilityLabel=""
  />
);

interface TileProps {
  picture: ViewPicture;
  Picture: Picture;
  onLoadEnd?: () => void;
}

const percent = (part: number): DimensionValue => `${part * 100}%`;

function Tile({ picture, Picture, onLoadEnd }: TileProps) {
  const { source, left, top, width, height } = picture;
  const { tries, isBroken, fail } = usePictureTries();
  const shown = isBroken ? appIcon : source;
  return (
    <View
      className="absolute overflow-hidden bg-surface-muted"
      style={{
        left: percent(left),
        top: percent(top),
        width: percent(width),
        height: percent(height),
      }}
    >
      <Picture
        key={tries}
        source={shown}
        onLoad={onLoadEnd}
        onError={() => (shown === appIcon ? onLoadEnd?.() : fail())}
      />
    </View>
  );
}

interface GroupAvatarGridProps {
  items: readonly AvatarItem[];
  size?: number;
  /** Once for each picture, when it or the app's icon in its place is there. */
  onTileLoadEnd?: () => void;
  /** In the place of the app's usual pictures. */
  Picture?: Picture;
  /** The whole square, as it is before it becomes a circle. */
  ref?: Ref<View>;
}

/** Up to four faces in a circle. They are drawn at one size, so that their seams shrink with them. */
export function GroupAvatarGrid({
  items,
  size = 48,
  onTileLoadEnd,
  Picture = ShownPicture,
  ref,
}: GroupAvatarGridProps) {
  const pictures = layPictures(items.length > 0 ? items.map(toPicture) : [appIcon]);
  return (
    <View className="overflow-hidden" style={{ width: size, height: size, borderRadius: size / 2 }}>
      <View
        ref={ref}
        collapsable={false}
        className="bg-white"
        style={{
          width: GRID_SIZE,
          height: GRID_SIZE,
          transform: [{ scale: size / GRID_SIZE }],
          transformOrigin: 'top left',
        }}
      >
        {pictures.map((picture, index) => (
          <Tile
            key={`${index} ${JSON.stringify(picture.source)}`}
            picture={picture}
            Picture={Picture}
            onLoadEnd={onTileLoadEnd}
          />
        ))}
      </View>
    </View>
  );
}
