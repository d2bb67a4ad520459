import { Image } from 'expo-image';
import { useState, type Ref } from 'react';
import { View, type DimensionValue } from 'react-native';
import type { PictureSource, ViewPicture } from '@/platform/view-capture';
import { appIcon, toPicture, type AvatarItem } from './avatarItems';
import { GRID_SIZE, layPictures } from './layPictures';

interface TileProps {
  picture: ViewPicture;
  onLoadEnd?: () => void;
}

const percent = (part: number): DimensionValue => `${part * 100}%`;

function Tile({ picture: { source, left, top, width, height }, onLoadEnd }: TileProps) {
  const [failed, setFailed] = useState<PictureSource>();
  const shown = source === failed ? appIcon : source;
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
      <Image
        source={shown}
        style={{ width: '100%', height: '100%' }}
        contentFit="cover"
        cachePolicy="memory-disk"
        // Browsers would wait until it comes near the screen, which the copy out of sight never does.
        loading="eager"
        accessibilityLabel=""
        onLoad={onLoadEnd}
        onError={() => (shown === appIcon ? onLoadEnd?.() : setFailed(source))}
      />
    </View>
  );
}

interface GroupAvatarGridProps {
  items: readonly AvatarItem[];
  size?: number;
  /** Once for each picture, when it or the app's icon in its place is there. */
  onTileLoadEnd?: () => void;
  /** The whole square, as it is before it becomes a circle. */
  ref?: Ref<View>;
}

/** Up to four faces in a circle. They are drawn at one size, so that their seams shrink with them. */
export function GroupAvatarGrid({ items, size = 48, onTileLoadEnd, ref }: GroupAvatarGridProps) {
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
          <Tile key={index} picture={picture} onLoadEnd={onTileLoadEnd} />
        ))}
      </View>
    </View>
  );
}
