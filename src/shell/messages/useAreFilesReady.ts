import { useEffect, useState } from 'react';
import { files } from '@/platform/files';

/** Whether stored images can be shown. In browsers, opening the file storage takes a moment. */
export function useAreFilesReady(): boolean {
  const [areReady, setAreKnown] = useState(false);
  useEffect(() => {
    void files.ready.then(() => setAreKnown(true));
  }, []);
  return areReady;
}
