import { useEffect, useState } from 'react';
import { Image } from 'react-native';
import { getCachedImageUri } from '@/platform/image-cache';
import type { ImageSource } from '@/platform/view-capture';

interface CapturableImageProps {
  source: ImageSource;
  onLoad?: () => void;
  onError: () => void;
}

/**
 * Finds the cached file of an image, so that the image loads without a network. `currentSource` is
 * that file, or undefined while the cache is being searched. If the file is gone, call
 * `showOriginal` to load `source` instead.
 */
function useCachedImageSource(source: ImageSource) {
  // The cached file, and the `source` to which it belongs. The file is ignored if `source` has
  // changed since then, which happens when the app's icon replaces a broken avatar.
  const [found, setFound] = useState<{ source: ImageSource; currentSource: ImageSource }>();
  useEffect(() => {
    if (typeof source !== 'string') return undefined;
    let isStale = false;
    void getCachedImageUri(source).then((uri) => {
      if (!isStale) setFound({ source, currentSource: uri });
    });
    return () => {
      isStale = true;
    };
  }, [source]);

  const foundSource = found?.source === source ? found.currentSource : undefined;
  return {
    // Images that are part of the app need no cache.
    currentSource: typeof source === 'string' ? foundSource : source,
    showOriginal: () => setFound({ source, currentSource: source }),
  };
}

/**
 * An image that can be captured into a file. On Android, the app's usual images are hardware
 * bitmaps, whose pixels cannot be read.
 */
export function CapturableImage({ source, onLoad, onError }: CapturableImageProps) {
  const { currentSource, showOriginal } = useCachedImageSource(source);
  if (currentSource === undefined) return null;
  return (
    <Image
      key={currentSource}
      source={typeof currentSource === 'string' ? { uri: currentSource } : currentSource}
      style={{ width: '100%', height: '100%' }}
      resizeMode="cover"
      // Turn off Android's fade-in, because the capture could show a half-transparent image.
      fadeDuration={0}
      accessibilityLabel=""
      onLoad={onLoad}
      onError={currentSource === source ? onError : showOriginal}
    />
  );
}
