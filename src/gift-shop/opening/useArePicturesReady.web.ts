import { useEffect, useState } from 'react';

/** Longer than this nobody waits for a feast; it goes on without what is missing. */
const PATIENCE_MS = 2000;

async function load(picture: number): Promise<void> {
  const image = new Image();
  // For browsers, the bundler makes a source of what it makes a number for phones.
  image.src = (picture as unknown as { uri: string }).uri;
  await image.decode();
}

/** Whether the browser has loaded and unpacked the pictures, so that none is late for its motion. */
export function useArePicturesReady(pictures: readonly (number | undefined)[]): boolean {
  const [areReady, setAreReady] = useState(false);
  // The pictures are those of one opening.
  const [first] = useState(pictures);
  useEffect(() => {
    const finish = () => setAreReady(true);
    const timer = setTimeout(finish, PATIENCE_MS);
    void Promise.allSettled(first.map((picture) => picture && load(picture))).then(finish);
    return () => clearTimeout(timer);
  }, [first]);
  return areReady;
}
