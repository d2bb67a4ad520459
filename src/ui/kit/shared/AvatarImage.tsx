import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { getLocalFilePrefix } from '@/core/media';
import { AvatarInitial } from './AvatarInitial';
import { scheduleAvatarLoad } from './avatarLoadQueue';
import { RoundImage } from './RoundImage';
import { useImageRetry } from './useImageRetry';

const appIcon = require('../../../../assets/images/icon.png') as number;

/**
 * Images that have loaded before. They are shown immediately, so that scrolling back does not
 * flicker.
 */
const loadedAvatarPaths = new Set<string>();

const getCircleStyle = (size: number) => ({ width: size, height: size, borderRadius: size / 2 });

export const DefaultAvatar = ({ size }: { size: number }) => (
  <View className="overflow-hidden bg-text/5" style={getCircleStyle(size)}>
    <RoundImage source={appIcon} size={size} />
  </View>
);

export interface AvatarImageProps {
  uri: string;
  size: number;
  /** The name whose first letter is shown until the image has loaded. */
  name?: string;
}

export function AvatarImage({ uri, ...sizeAndName }: AvatarImageProps) {
  const path = getLocalFilePrefix(uri);
  // The key resets the component's state, including the retries, when the image changes.
  return path ? (
    <LoadingAvatar key={path} path={path} {...sizeAndName} />
  ) : (
    <DefaultAvatar {...sizeAndName} />
  );
}

interface LoadingAvatarProps extends Omit<AvatarImageProps, 'uri'> {
  path: string;
}

/**
 * Shows the first letter of the name until the image has loaded. The image waits in a queue before
 * it starts to load.
 */
function LoadingAvatar({ path, size, name }: LoadingAvatarProps) {
  const [wasLoadedBefore] = useState(() => loadedAvatarPaths.has(path));
  /**
   * Whether there is a placeholder behind the image: the first letter of the name, or an empty
   * circle if there is no name.
   */
  const [hasPlaceholder, setHasPlaceholder] = useState(!wasLoadedBefore);
  /** Whether it is the image's turn in the queue. */
  const [canLoad, setCanLoad] = useState(wasLoadedBefore);
  const { tries, isBroken, hasFailed, fail } = useImageRetry();

  useEffect(() => {
    if (canLoad) return undefined;
    return scheduleAvatarLoad(() => setCanLoad(true));
  }, [canLoad]);

  if (hasFailed && !name) return <DefaultAvatar size={size} />;
  // Do not render a broken image, because browsers would show an icon for it.
  const showsImage = canLoad && !isBroken;
  return (
    <View className="overflow-hidden bg-text/5" style={getCircleStyle(size)}>
      {name && hasPlaceholder ? <AvatarInitial name={name} size={size} /> : null}
      {showsImage ? (
        <RoundImage
          key={tries}
          source={path}
          size={size}
          fadesIn={hasPlaceholder}
          onLoad={() => {
            loadedAvatarPaths.add(path);
            // Remove the letter behind the image. Without a name, there is only an empty circle,
            // which can stay.
            if (name) setHasPlaceholder(false);
          }}
          onError={() => {
            setHasPlaceholder(true);
            fail();
          }}
        />
      ) : null}
    </View>
  );
}
