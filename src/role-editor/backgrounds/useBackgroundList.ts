import { useRef, useState } from 'react';
import { roleBackgroundsAtom, store } from '@/core/state';

export const MAX_BACKGROUNDS = 5;

/**
 * A role's background pictures while they are edited. Each change is handed to the role's editor at
 * once; without a change there is nothing to take over.
 */
export function useBackgroundList(opened: () => string[]) {
  const [backgrounds, setBackgrounds] = useState(opened);
  /** Pictures that were uploading join the list as it is by then. */
  const latest = useRef(backgrounds);

  const change = (next: string[]) => {
    latest.current = next;
    setBackgrounds(next);
    store.set(roleBackgroundsAtom, next);
  };

  return {
    backgrounds,
    /** Answers where the first of the new pictures stands. */
    add: (uris: string[]): number => {
      const { length } = latest.current;
      change([...latest.current, ...uris].slice(0, MAX_BACKGROUNDS));
      return Math.min(length, MAX_BACKGROUNDS - 1);
    },
    remove: (index: number) => change(latest.current.filter((_, at) => at !== index)),
    setCover: (index: number) => {
      const cover = latest.current[index];
      if (cover) change([cover, ...latest.current.filter((_, at) => at !== index)]);
    },
  };
}
