import { Image } from 'expo-image';
import type { PlainImageProps } from './plainImageProps';

/** A round image that screen readers skip. */
export const PlainImage = ({ source, size, fadesIn = false, ...events }: PlainImageProps) => (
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
