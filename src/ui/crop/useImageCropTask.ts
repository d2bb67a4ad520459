import { useEffect, useRef, useState } from 'react';
import { getSessionSignal } from '@/core/events';

/**
 * The returned `run` does nothing while another task is running. A task must stop when
 * `isStillCurrent()` returns false, for example because the user has closed the editor.
 */
export function useImageCropTask(uri: string) {
  /** The image in the editor, or undefined after the editor has closed. */
  const shownUri = useRef<string>(undefined);
  useEffect(() => {
    shownUri.current = uri;
    return () => {
      shownUri.current = undefined;
    };
  }, [uri]);

  const [isBusy, setIsBusy] = useState(false);
  // Unlike the state `isBusy`, this ref changes immediately, so it also blocks a second press
  // before the next render.
  const isRunning = useRef(false);

  const run = async (task: (isStillCurrent: () => boolean) => Promise<void>): Promise<void> => {
    if (isRunning.current) return;
    const session = getSessionSignal();
    isRunning.current = true;
    setIsBusy(true);
    try {
      await task(() => shownUri.current === uri && !session.aborted);
    } finally {
      isRunning.current = false;
      setIsBusy(false);
    }
  };
  return { isBusy, run };
}
