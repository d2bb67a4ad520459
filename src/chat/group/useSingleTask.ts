import { useRef, useState } from 'react';

/**
 * Runs one task at a time. `run` does nothing while an earlier task is in progress. Rejects if the
 * task does.
 */
export function useSingleTask(): {
  isBusy: boolean;
  run: (task: () => Promise<void>) => Promise<void>;
} {
  const [isBusy, setIsBusy] = useState(false);
  // Whether a task is running. The state changes only with the next render, which is too late for a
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
