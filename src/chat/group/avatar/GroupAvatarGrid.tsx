import type { Ref } from 'react';
import { View } from 'react-native';
import { APP_ICON, toImageSource, type GroupAvatarItem } from './avatarItems';
import { AvatarTile, type AvatarImageComponent } from './AvatarTile';
import { GROUP_AVATAR_SIZE, layOutAvatarImages } from './layOutAvatarImages';

interface GroupAvatarGridProps {
  items: readonly GroupAvatarItem[];
  size?: number;

  // The props below are only needed to create an image file from the grid.

  /** A ref to the square grid. On the screen, the grid is clipped to a circle. */
  ref?: Ref<View>;
  /**
   * Called once for each visible avatar (at most four), when the avatar has loaded or the app's
   * icon has replaced a broken avatar. If `items` is empty, called once, for the app's icon.
   */
  onTileLoadEnd?: () => void;
  /** Defaults to the app's usual image component. */
  ImageComponent?: AvatarImageComponent;
}

/**
 * Renders up to four avatars in a circle. Lays the avatars out at a fixed size and then scales the
 * result to `size`, so that small avatars also have small gaps.
 */
export function GroupAvatarGrid({
  items,
  size = 48,
  ref,
  onTileLoadEnd,
  ImageComponent,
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
