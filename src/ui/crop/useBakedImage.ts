import { useEffect, useEffectEvent, useState } from 'react';
import { releaseImage, type CroppedImage } from '@/platform/images';
import { bakeCropImage } from './bakeCropImage';

/** The upright copy of a picked picture, once it is made. */
export function useBakedImage(
  uri: string,
  onFailure: (error: unknown) => void,
): CroppedImage | undefined {
  const [baked, setBaked] = useState<CroppedImage>();
  const fail = useEffectEvent(onFailure);

  useEffect(() => {
    let isOver = false;
    let copy: string | undefined;
    const bake = async () => {
      try {
        const image = await bakeCropImage(uri);
        if (isOver) return releaseImage(image.uri);
        copy = image.uri;
        setBaked(image);
      } catch (error) {
        if (!isOver) fail(error);
      }
    };
    void bake();
    return () => {
      isOver = true;
      setBaked(undefined);
      if (copy) releaseImage(copy);
    };
  }, [uri]);
  return baked;
}
