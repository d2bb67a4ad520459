import type { SyntheticEvent } from 'react';
import type { RoundImageProps } from './roundImageProps';

const getSourceUrl = (source: string | number): string =>
  typeof source === 'string' ? source : (source as unknown as { uri: string }).uri;

function fadeInImage({ currentTarget }: SyntheticEvent<HTMLImageElement>): Animation {
  currentTarget.style.opacity = '1';
  return currentTarget.animate([{ opacity: 0 }, { opacity: 1 }], 100);
}

/** Chats show many avatars, so use a plain `img` element, which is faster than `expo-image`. */
export const RoundImage = ({ source, size, fadesIn, onLoad, onError }: RoundImageProps) => (
  <img
    src={getSourceUrl(source)}
    alt=""
    draggable={false}
    style={{
      // Without this position, the placeholder with the first letter would cover the image.
      position: 'relative',
      width: size,
      height: size,
      objectFit: 'cover',
      // Browsers may paint the image before the `load` event, so keep the image transparent until
      // then.
      opacity: fadesIn ? 0 : 1,
    }}
    onLoad={(event) => {
      if (fadesIn) fadeInImage(event).onfinish = () => onLoad?.();
      else onLoad?.();
    }}
    onError={onError}
  />
);
