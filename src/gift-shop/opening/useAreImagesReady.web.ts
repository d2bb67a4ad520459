import { useEffect, useState } from 'react';

/** After this time, the animation starts without the images that are still missing. */
const LOADING_TIMEOUT_MS = 2000;

async function loadImage(asset: number): Promise<void> {
  const image = new Image();
  // In browsers, the bundler turns an image into an object, although its type says number.
  image.src = (asset as unknown as { uri: string }).uri;
  await image.decode();
}

/**
 * Returns whether the browser has loaded and decoded the images, so that they all appear when the
 * animation starts. Only the images of the first render count.
 */
export function useAreImagesReady(images: readonly (number | undefined)[]): boolean {
  const [areReady, setAreReady] = useState(false);
  const [firstImages] = useState(images);
  useEffect(() => {
    const finish = () => setAreReady(true);
    const timer = setTimeout(finish, LOADING_TIMEOUT_MS);
    const loading = firstImages.map((image) => (image ? loadImage(image) : undefined));
    void Promise.allSettled(loading).then(finish);
    return () => clearTimeout(timer);
  }, [firstImages]);
  return areReady;
}
