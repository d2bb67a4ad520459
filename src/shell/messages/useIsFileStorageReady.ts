import { useEffect, useState } from 'react';
import { files } from '@/platform/files';

/**
 * Returns whether stored images can be shown. In browsers, the file storage opens with a short
 * delay.
 */
export function useIsFileStorageReady(): boolean {
  const [areReady, setAreReady] = useState(false);
  useEffect(() => {
    void files.ready.then(() => setAreReady(true));
  }, []);
  return areReady;
}
