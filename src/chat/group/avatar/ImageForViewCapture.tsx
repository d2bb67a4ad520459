import { useEffect, useState } from 'react';
import { Image, type ImageProps } from 'react-native';
import { getCachedImageUri } from '@/platform/image-cache';
import type { ImageSource } from '@/platform/view-capture';

interface ImageForViewCaptureProps {
  source: ImageSource;
  onLoad?: () => void;
  onError: () => void;
}

/**
 * An image that can be captured into a file. On Android, the app's usual images are hardware
 * bitmaps, whose pixels cannot be read.
 */
export const ImageForViewCapture = ({ source, ...events }: ImageForViewCaptureProps) =>
  typeof source === 'string' ? (
    <ImageFromCache key={source} url={source} {...events} />
  ) : (
    <SoftwareImage source={source} {...events} />
  );

/** Shows the cached copy of an image, or the image from its URL if the copy is missing or broken. */
function ImageFromCache({
  url,
  onLoad,
  onError,
}: Omit<ImageForViewCaptureProps, 'source'> & { url: string }) {
  /** Undefined while the app looks for the image in the cache. */
  const [uri, setUri] = useState<string>();
  useEffect(() => {
    // `getCachedImageUri` never rejects. It resolves to `url` if the image is not cached.
    void getCachedImageUri(url).then(setUri);
  }, [url]);
  const handleError = () => {
    if (uri === url) onError();
    else setUri(url);
  };
  if (!uri) return null;
  return <SoftwareImage key={uri} source={{ uri }} onLoad={onLoad} onError={handleError} />;
}

const SoftwareImage = (props: ImageProps) => (
  <Image
    {...props}
    style={{ width: '100%', height: '100%' }}
    resizeMode="cover"
    // Turn off Android's fade-in, because the capture could show a half-transparent image.
    fadeDuration={0}
  />
);
