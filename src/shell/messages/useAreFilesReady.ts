import { useEffect, useState } from 'react';
import { files } from '@/platform/files';

/** Whether stored images can be shown. In browsers, opening the file storage takes a moment. */
export function useAreFilesReady(): boolean {
  const [areReady, setAreReady] = useState(false);
  useEffect(() => {
    void files.ready.then(() => setAreReady(true));
  }, []);
  return areReady;
}
