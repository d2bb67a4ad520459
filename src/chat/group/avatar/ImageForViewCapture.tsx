import { useEffect, useState } from 'react';
import { Image } from 'react-native';
import { getCachedImageUri } from '@/platform/image-cache';
import type { ImageSource } from '@/platform/view-capture';

interface ImageForViewCaptureProps {
  source: ImageSource;
  onLoad?: () => void;
  onError: () => void;
}

/**
 * Looks for the image in the cache. `shownSource` is undefined during the search. If `shownSource`
 * cannot be loaded, call `handleError`, which replaces a broken cached file with `source`.
 */
function useCachedImageSource(source: ImageSource, onError: () => void) {
  // The result of the last search for a cached copy of the image. If `source` has changed since,
  // the result belongs to the previous image and is ignored.
  const [result, setResult] = useState<{ source: ImageSource; shownSource: ImageSource }>();

  useEffect(() => {
    if (typeof source !== 'string') return undefined;
    let isStale = false;
    // `getCachedImageUri` never rejects. It resolves to `source` if the image is not cached.
    void getCachedImageUri(source).then((uri) => {
      if (!isStale) setResult({ source, shownSource: uri });
    });
    return () => {
      isStale = true;
    };
  }, [source]);

  const cachedSource = result?.source === source ? result.shownSource : undefined;
  // Images that are part of the app need no cache.
  const shownSource = typeof source === 'string' ? cachedSource : source;
  const handleError = () => {
    if (shownSource === source) onError();
    else setResult({ source, shownSource: source });
  };
  return { shownSource, handleError };
}

/**
 * An image that can be captured into a file. On Android, the app's usual images are hardware
 * bitmaps, whose pixels cannot be read.
 */
export function ImageForViewCapture({ source, onLoad, onError }: ImageForViewCaptureProps) {
  const { shownSource, handleError } = useCachedImageSource(source, onError);
  if (shownSource === undefined) return null;
  return (
    <Image
      key={shownSource}
      source={typeof shownSource === 'string' ? { uri: shownSource } : shownSource}
      style={{ width: '100%', height: '100%' }}
      resizeMode="cover"
      // Turn off Android's fade-in, because the capture could show a half-transparent image.
      fadeDuration={0}
      accessibilityLabel=""
      onLoad={onLoad}
      onError={handleError}
    />
  );
}
