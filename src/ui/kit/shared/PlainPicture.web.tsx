import type { SyntheticEvent } from 'react';
import type { PlainPictureProps } from './plainPictureProps';

const addressOf = (source: string | number): string =>
  typeof source === 'string' ? source : (source as unknown as { uri: string }).uri;

function fadeIn({ currentTarget }: SyntheticEvent<HTMLImageElement>): Animation {
  currentTarget.style.opacity = '1';
  return currentTarget.animate([{ opacity: 0 }, { opacity: 1 }], 100);
}

/** Every row of a chat has one, and none needs what larger pictures do. */
export const PlainPicture = ({ source, size, fadesIn, onLoad, onError }: PlainPictureProps) => (
  <img
    src={addressOf(source)}
    alt=""
    draggable={false}
    style={{
      // Above what holds the place until then.
      position: 'relative',
      width: size,
      height: size,
      objectFit: 'cover',
      // Browsers may draw a picture before they say that it has loaded.
      opacity: fadesIn ? 0 : 1,
    }}
    onLoad={(event) => {
      if (fadesIn) fadeIn(event).onfinish = () => onLoad?.();
      else onLoad?.();
    }}
    onError={onError}
  />
);
