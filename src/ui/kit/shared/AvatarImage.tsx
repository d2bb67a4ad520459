import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { getLocalFilePrefix } from '@/core/media';
import { AvatarInitial } from './AvatarInitial';
import { scheduleAvatarLoad } from './avatarLoadQueue';
import { PlainPicture } from './PlainPicture';
import { usePictureTries } from './usePictureTries';

const appIcon = require('../../../../assets/images/icon.png') as number;

/** Pictures that were shown before appear at once, so that scrolling back does not flicker. */
const loadedPaths = new Set<string>();

const round = (size: number) => ({ width: size, height: size, borderRadius: size / 2 });

export const DefaultAvatar = ({ size }: { size: number }) => (
  <View className="overflow-hidden bg-text/5" style={round(size)}>
    <PlainPicture source={appIcon} size={size} />
  </View>
);

export interface AvatarImageProps {
  uri: string;
  size: number;
  /** Its initial holds the place. */
  name?: string;
}

export function AvatarImage({ uri, ...place }: AvatarImageProps) {
  const path = getLocalFilePrefix(uri);
  // Another picture begins anew, with tries of its own.
  return path ? <LoadingAvatar key={path} path={path} {...place} /> : <DefaultAvatar {...place} />;
}

interface LoadingAvatarProps extends Omit<AvatarImageProps, 'uri'> {
  path: string;
}

/** Shows a picture when its turn has come, and until then a disc with the initial. */
function LoadingAvatar({ path, size, name }: LoadingAvatarProps) {
  const [isLoaded, setIsLoaded] = useState(() => loadedPaths.has(path));
  const [isDue, setIsDue] = useState(isLoaded);
  const { tries, isBroken, hasFailed, fail } = usePictureTries();

  useEffect(() => (isDue ? undefined : scheduleAvatarLoad(() => setIsDue(true))), [isDue]);

  if (hasFailed && !name) return <DefaultAvatar size={size} />;
  return (
    <View className="overflow-hidden bg-text/5" style={round(size)}>
      {name && !isLoaded ? <AvatarInitial name={name} size={size} /> : null}
      {/* Browsers draw a sign of their own in a broken picture. */}
      {isDue && !isBroken ? (
        <PlainPicture
          key={tries}
          source={path}
          size={size}
          fadesIn={!isLoaded}
          onLoad={() => {
            loadedPaths.add(path);
            if (name) setIsLoaded(true);
          }}
          onError={() => {
            setIsLoaded(false);
            fail();
          }}
        />
      ) : null}
    </View>
  );
}
