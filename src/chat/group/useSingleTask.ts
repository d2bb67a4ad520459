import { useRef, useState } from 'react';

/** Runs one task at a time: `run` does nothing while an earlier task is in progress. */
export function useSingleTask(): {
  isBusy: boolean;
  run: (task: () => Promise<void>) => Promise<void>;
} {
  const [isBusy, setIsBusy] = useState(false);
  // The state changes with the next render, and a quick second press may come before that.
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
