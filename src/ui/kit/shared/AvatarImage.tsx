import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { resolveImageUri } from '@/core/media';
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
  const path = resolveImageUri(uri);
  // The key resets the component's state, including the retries, when the image changes.
  return path ? (
    <AvatarFromPath key={path} path={path} {...sizeAndName} />
  ) : (
    <DefaultAvatar {...sizeAndName} />
  );
}

interface AvatarFromPathProps extends Omit<AvatarImageProps, 'uri'> {
  path: string;
}

/**
 * - `queued`: `scheduleAvatarLoad` has not started the load yet.
 * - `broken`: the first attempt has failed, and a retry follows in a few seconds.
 * - `failed`: a retry has failed as well.
 */
type AvatarLoadingStatus = 'queued' | 'loading' | 'loaded' | 'broken' | 'failed';

/**
 * Loads an avatar when `scheduleAvatarLoad` starts the load, and again after a failure. Use `path`
 * as the component's `key`, because this hook does not reset its state when `path` changes.
 */
function useAvatarLoading(path: string) {
  const [step, setStep] = useState<'queued' | 'loading' | 'loaded'>(() =>
    loadedAvatarPaths.has(path) ? 'loaded' : 'queued',
  );
  const { tries, isBroken, hasFailed, fail } = useImageRetry();
  const failure = hasFailed ? 'failed' : 'broken';
  const status: AvatarLoadingStatus = isBroken ? failure : step;

  useEffect(() => {
    if (step !== 'queued') return undefined;
    const cancelLoad = scheduleAvatarLoad(() => setStep('loading'));
    // The cleanup also runs when the load has started. `cancelLoad` then has no effect.
    return cancelLoad;
  }, [step]);

  return {
    status,
    tries,
    handleLoad: () => {
      loadedAvatarPaths.add(path);
      setStep('loaded');
    },
    handleError: () => {
      loadedAvatarPaths.delete(path);
      setStep('loading');
      fail();
    },
  };
}

/** Shows the first letter of the name, or an empty circle, until the image has loaded. */
function AvatarFromPath({ path, size, name }: AvatarFromPathProps) {
  const { status, tries, handleLoad, handleError } = useAvatarLoading(path);
  if (status === 'failed' && !name) return <DefaultAvatar size={size} />;
  const isLoaded = status === 'loaded';
  return (
    <View className="overflow-hidden bg-text/5" style={getCircleStyle(size)}>
      {name && !isLoaded ? <AvatarInitial name={name} size={size} /> : null}
      {/* Do not render a broken image, because browsers would show an icon for it. */}
      {isLoaded || status === 'loading' ? (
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
