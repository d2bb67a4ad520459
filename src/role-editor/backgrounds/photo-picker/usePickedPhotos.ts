import { useState } from 'react';
import { pickedPhotosAtom, store } from '@/core/state';

interface PickedPhoto {
  /** Stays when the photo is cropped. */
  id: string;
  uri: string;
}

/** The same picture may have been picked twice. */
function readBatch(): PickedPhoto[] {
  const batch = store.get(pickedPhotosAtom);
  if (batch?.status !== 'preview') return [];
  return batch.uris.map((uri, index) => ({ id: `${uri}-${index}`, uri }));
}

/** The photos that were just picked, and the one in view. */
export function usePickedPhotos() {
  const [photos, setPhotos] = useState(readBatch);
  const [index, setIndex] = useState(0);
  const current = Math.max(0, Math.min(index, photos.length - 1));

  return {
    photos,
    current,
    show: setIndex,
    remove: (id: string) => {
      setPhotos(photos.filter((photo) => photo.id !== id));
      setIndex(Math.max(0, Math.min(current, photos.length - 2)));
    },
    replaceCurrent: (uri: string) =>
      setPhotos(photos.map((photo, at) => (at === current ? { ...photo, uri } : photo))),
  };
}
