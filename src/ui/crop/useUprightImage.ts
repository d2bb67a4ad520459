import { useEffect, useEffectEvent, useState } from 'react';
import { cropToJpeg, releaseImage, type CroppedImage } from '@/platform/images';

/**
 * Returns an upright copy of a picked image, or undefined while the copy is being created. Some
 * photos are stored rotated, so the editor would cut out the wrong part of them.
 */
export function useUprightImage(
  uri: string,
  onFailure: (error: unknown) => void,
): CroppedImage | undefined {
  const [uprightImage, setUprightImage] = useState<CroppedImage>();
  const handleFailure = useEffectEvent(onFailure);

  useEffect(() => {
    let isCancelled = false;
    let copyUri: string | undefined;
    const createCopy = async () => {
      try {
        const copy = await cropToJpeg(uri, { quality: 1 });
        if (isCancelled) {
          releaseImage(copy.uri);
          return;
        }
        copyUri = copy.uri;
        setUprightImage(copy);
      } catch (error) {
        if (!isCancelled) handleFailure(error);
      }
    };
    void createCopy();
    return () => {
      isCancelled = true;
      setUprightImage(undefined);
      if (copyUri) releaseImage(copyUri);
    };
  }, [uri]);
  return uprightImage;
}
