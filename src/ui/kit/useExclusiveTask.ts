import { useRef, useState } from 'react';

/**
 * Runs one task at a time. While a task is in progress, `run` ignores further tasks. If the task
 * rejects, `run` rejects, too.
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
