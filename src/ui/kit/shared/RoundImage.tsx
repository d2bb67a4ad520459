import { Image } from 'expo-image';
import type { RoundImageProps } from './roundImageProps';

/** A round image that screen readers skip. */
export const RoundImage = ({ source, size, fadesIn = false, ...events }: RoundImageProps) => (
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
