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
 * Loads an avatar when `scheduleAvatarLoad` starts the load, and again after a failure. Use `path`
 * as the component's `key`, because this hook does not reset its state when `path` changes.
 */
function useAvatarLoading(path: string) {
  const [isLoaded, setIsLoaded] = useState(() => loadedAvatarPaths.has(path));
  const [isQueued, setIsQueued] = useState(!isLoaded);
  const { tries, isBroken, hasFailed, fail } = useImageRetry();

  useEffect(() => {
    if (!isQueued) return undefined;
    return scheduleAvatarLoad(() => setIsQueued(false));
  }, [isQueued]);

  return {
    isLoaded,
    /**
     * Whether to render the image. False until `scheduleAvatarLoad` starts the load. Also false
     * while the image is broken, because browsers would show an icon for it.
     */
    canRender: !isQueued && !isBroken,
    tries,
    hasFailed,
    handleLoad: () => {
      loadedAvatarPaths.add(path);
      setIsLoaded(true);
    },
    handleError: () => {
      setIsLoaded(false);
      fail();
    },
  };
}

/** Shows the first letter of the name, or an empty circle, until the image has loaded. */
function LoadingAvatar({ path, size, name }: LoadingAvatarProps) {
  const { isLoaded, canRender, tries, hasFailed, handleLoad, handleError } = useAvatarLoading(path);
  if (hasFailed && !name) return <DefaultAvatar size={size} />;
  return (
    <View className="overflow-hidden bg-text/5" style={getCircleStyle(size)}>
      {name && !isLoaded ? <AvatarInitial name={name} size={size} /> : null}
      {canRender ? (
        <RoundImage
          key={tries}
          source={path}
          size={size}
          fadesIn={!isLoaded}
          onLoad={handleLoad}
          onError={handleError}
        />
      ) : null}
    </View>
  );
}
