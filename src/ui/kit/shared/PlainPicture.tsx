import { Image } from 'expo-image';
import type { PlainPictureProps } from './plainPictureProps';

/** A round image that screen readers skip. */
export const PlainPicture = ({ source, size, fadesIn = false, ...events }: PlainPictureProps) => (
  <Image
    source={source}
    style={{ width: size, height: size, borderRadius: size / 2 }}
    contentFit="cover"
    cachePolicy="memory-disk"
    transition={fadesIn ? 100 : 0}
    accessibilityLabel=""
    {...events}
  />
);
