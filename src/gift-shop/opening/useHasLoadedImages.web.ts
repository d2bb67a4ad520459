import { useEffect, useState } from 'react';

/**
 * The max time to wait for the images. After this time, the animation starts even if images are
 * still missing.
 */
const LOADING_TIMEOUT_MS = 2000;

async function loadImage(asset: number): Promise<void> {
  const image = new Image();
  // The type of images is `number`, but in browsers, the bundler turns each image into an object
  // with its URL.
  image.src = (asset as unknown as { uri: string }).uri;
  await image.decode();
}

/**
 * Returns whether the browser has loaded and decoded the images. The animation waits for this, so
 * that all images appear together. If `images` changes after the first render, the new images are
 * ignored.
 */
export function useHasLoadedImages(images: readonly (number | undefined)[]): boolean {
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
