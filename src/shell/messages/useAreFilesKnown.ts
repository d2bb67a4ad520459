import { useEffect, useState } from 'react';
import { files } from '@/platform/files';

/** Whether stored images can be shown. In browsers, opening the file storage takes a moment. */
export function useAreFilesKnown(): boolean {
  const [areKnown, setAreKnown] = useState(false);
  useEffect(() => {
    void files.ready.then(() => setAreKnown(true));
  }, []);
  return areKnown;
}
