import { useEffect, useEffectEvent, useState } from 'react';
import { cropToJpeg, revokeBrowserImageUrl, type CroppedImage } from '@/platform/images';

/**
 * A picked image, and a copy that is rotated upright. The editor needs the copy, because some
 * photos are stored sideways.
 */
interface UprightImage {
  /** The URI of the picked image. */
  uri: string;
  /** The upright copy. Undefined if the picked image cannot be read. */
  copy?: CroppedImage;
}

/**
 * Creates an upright copy of a picked image, because the editor would cut out the wrong part of
 * photos that are stored rotated. `image` is undefined until the copy is ready.
 */
export function useUprightImage(
  uri: string,
  onFailure: (error: unknown) => void,
): { image?: CroppedImage; isUnreadable: boolean } {
  const [result, setResult] = useState<UprightImage>();
  const handleFailure = useEffectEvent(onFailure);

  useEffect(() => {
    let isCancelled = false;
    let copyUri: string | undefined;
    const createCopy = async () => {
      try {
        const copy = await cropToJpeg(uri, { quality: 1 });
        if (isCancelled) {
          revokeBrowserImageUrl(copy.uri);
          return;
        }
        copyUri = copy.uri;
        setResult({ uri, copy });
      } catch (error) {
        if (isCancelled) return;
        setResult({ uri });
        handleFailure(error);
      }
    };
    void createCopy();
    return () => {
      isCancelled = true;
      // Also remove the copy from the state. If the editor later returns to the same image, it must
      // not show this copy, because the URL of the copy is no longer valid in browsers.
      setResult(undefined);
      if (copyUri) revokeBrowserImageUrl(copyUri);
    };
  }, [uri]);

  // After `uri` has changed, the first render still has the result for the old image.
  if (result?.uri !== uri) return { isUnreadable: false };
  return { image: result.copy, isUnreadable: !result.copy };
}
