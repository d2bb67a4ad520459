import { useRef, useState } from 'react';

/**
 * Runs one task at a time. `run` does nothing while an earlier task is in progress. Rejects if the
 * task does.
 */
export function useExclusiveTask(): {
  isBusy: boolean;
  run: (task: () => Promise<void>) => Promise<void>;
} {
  const [isBusy, setIsBusy] = useState(false);
  // A ref changes immediately, but `isBusy` only with the next render. Use the ref to ignore a
  // quick second press.
  const isRunning = useRef(false);

  const run = async (task: () => Promise<void>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsBusy(true);
    try {
      await task();
    } finally {
      isRunning.current = false;
      setIsBusy(false);
    }
  };
  return { isBusy, run };
}
