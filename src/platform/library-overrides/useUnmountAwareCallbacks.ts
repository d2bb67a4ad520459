import { useCallback, useLayoutEffect, useRef } from 'react';

/*
 * Replaces the module of the same name in FlashList (`OVERRIDES` in `metro.config.js`), with which
 * the library schedules callbacks. In version 2.0.2, its own hooks also run callbacks that were
 * scheduled after the list was unmounted, for example by a scroll event, which crashes the app on
 * phones.
 */

type ScheduleCallback<Args extends unknown[]> = (
  callback: (...args: Args) => void,
  delayMs?: number,
) => number;

/**
 * Returns a function that schedules callbacks. When the component unmounts, the pending callbacks
 * are cancelled, and the function does nothing from then on.
 */
function useSchedulerCancelledOnUnmount<Args extends unknown[]>(
  schedule: ScheduleCallback<Args>,
  cancel: (id: number) => void,
) {
  const pendingIds = useRef(new Set<number>());
  const isUnmounted = useRef(false);
  // Use a layout effect, whose cleanup runs before the list's rows unmount. The cleanup of
  // `useEffect` runs later, so a callback could still run after the rows have unmounted.
  useLayoutEffect(() => {
    const ids = pendingIds.current;
    isUnmounted.current = false;
    return () => {
      isUnmounted.current = true;
      ids.forEach(cancel);
      ids.clear();
    };
  }, [cancel]);
  return useCallback(
    (callback: (...args: Args) => void, delayMs?: number) => {
      if (isUnmounted.current) return;
      const id = schedule((...args) => {
        pendingIds.current.delete(id);
        callback(...args);
      }, delayMs);
      pendingIds.current.add(id);
    },
    [schedule],
  );
}

const scheduleTimeout: ScheduleCallback<[]> = (callback, delayMs) =>
  setTimeout(callback, delayMs) as unknown as number;
const scheduleFrame: ScheduleCallback<[number]> = (callback) => requestAnimationFrame(callback);
const cancelFrame = (id: number) => cancelAnimationFrame(id);

export const useUnmountAwareTimeout = () => ({
  setTimeout: useSchedulerCancelledOnUnmount(scheduleTimeout, clearTimeout),
});
export const useUnmountAwareAnimationFrame = () => ({
  requestAnimationFrame: useSchedulerCancelledOnUnmount(scheduleFrame, cancelFrame),
});
