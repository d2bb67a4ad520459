import type { SyntheticEvent } from 'react';
import type { PlainPictureProps } from './plainPictureProps';

const addressOf = (source: string | number): string =>
  typeof source === 'string' ? source : (source as unknown as { uri: string }).uri;

const fadeIn = ({ currentTarget }: SyntheticEvent<HTMLImageElement>): Animation =>
  currentTarget.animate([{ opacity: 0 }, { opacity: 1 }], 100);

/** Every row of a chat has one, and none needs what larger pictures do. */
export const PlainPicture = ({ source, size, fadesIn, onLoad, onError }: PlainPictureProps) => (
  <img
    src={addressOf(source)}
    alt=""
    draggable={false}
    // Above what holds the place until then.
    style={{ position: 'relative', width: size, height: size, objectFit: 'cover' }}
    onLoad={(event) => {
      if (fadesIn) fadeIn(event).onfinish = () => onLoad?.();
      else onLoad?.();
    }}
    onError={onError}
  />
);
