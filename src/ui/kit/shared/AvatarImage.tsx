import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { getLocalFilePrefix } from '@/core/media';
import { AvatarInitial } from './AvatarInitial';
import { scheduleAvatarLoad } from './avatarLoadQueue';

const appIcon = require('../../../../assets/images/icon.png') as number;

/** Pictures that were shown before appear at once, so that scrolling back does not flicker. */
const loadedPaths = new Set<string>();

const round = (size: number) => ({ width: size, height: size, borderRadius: size / 2 });

export const DefaultAvatar = ({ size }: { size: number }) => (
  <Image source={appIcon} style={round(size)} contentFit="cover" accessibilityLabel="" />
);

export interface AvatarImageProps {
  uri: string;
  size: number;
  /** Its initial holds the place. */
  name?: string;
}

/** Shows a picture when its turn has come. */
export function AvatarImage({ uri, size, name }: AvatarImageProps) {
  const path = getLocalFilePrefix(uri);
  const [duePath, setDuePath] = useState<string>();
  const [failedPath, setFailedPath] = useState<string>();
  const [loadedPath, setLoadedPath] = useState<string>();

  useEffect(() => (path ? scheduleAvatarLoad(() => setDuePath(path)) : undefined), [path]);

  if (!path || path === failedPath) return <DefaultAvatar size={size} />;
  return (
    <View className="overflow-hidden" style={round(size)}>
      {name && path !== loadedPath && !loadedPaths.has(path) ? (
        <AvatarInitial name={name} size={size} />
      ) : null}
      {path === duePath ? (
        <Image
          source={path}
          style={round(size)}
          contentFit="cover"
          cachePolicy="memory-disk"
          priority="normal"
          recyclingKey={path}
          transition={loadedPaths.has(path) ? 0 : 100}
          onLoad={() => {
            loadedPaths.add(path);
            if (name) setLoadedPath(path);
          }}
          onError={() => setFailedPath(path)}
          accessibilityLabel=""
        />
      ) : null}
    </View>
  );
}
