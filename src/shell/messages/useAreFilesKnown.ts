import { useEffect, useState } from 'react';
import { files } from '@/platform/files';

/** Whether pictures that the device keeps can be shown, which is so a moment after the start. */
export function useAreFilesKnown(): boolean {
  const [areKnown, setAreKnown] = useState(false);
  useEffect(() => void files.ready.then(() => setAreKnown(true)), []);
  return areKnown;
}
