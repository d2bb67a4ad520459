import { useRef, useState } from 'react';
import { atomStore, roleBackgroundsAtom } from '@/core/state';

export const MAX_BACKGROUNDS = 5;

/**
 * State of the backgrounds that the user is editing. Also writes each change to
 * `roleBackgroundsAtom`, where the role editor reads it.
 */
export function useEditedBackgrounds(getInitialBackgrounds: () => string[]) {
  const [backgrounds, setBackgrounds] = useState(getInitialBackgrounds);
  /**
   * The current list. `add` runs after an upload, when `backgrounds` may still be the list from
   * before the upload.
   */
  const latest = useRef(backgrounds);

  const change = (nextBackgrounds: string[]) => {
    latest.current = nextBackgrounds;
    setBackgrounds(nextBackgrounds);
    atomStore.set(roleBackgroundsAtom, nextBackgrounds);
  };

  return {
    backgrounds,
    /** Adds images at the end, and returns the index of the first of them. */
    add: (urls: string[]): number => {
      const { length } = latest.current;
      change([...latest.current, ...urls].slice(0, MAX_BACKGROUNDS));
      return Math.min(length, MAX_BACKGROUNDS - 1);
    },
    remove: (index: number) =>
      change(latest.current.filter((_, otherIndex) => otherIndex !== index)),
    /** Moves an image to the front, because the first image is the cover. */
    setCover: (index: number) => {
      const cover = latest.current[index];
      if (cover) change([cover, ...latest.current.filter((_, otherIndex) => otherIndex !== index)]);
    },
  };
}
