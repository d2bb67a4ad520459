import { useCallback, useLayoutEffect, useRef } from 'react';

/*
 * What a list of the library does later ends with the list. The library's own hooks forget what is
 * asked for after the end, such as by a scroll that was under way, and that finds no list: on a phone
 * it ends the app.
 */

type Later<Given extends unknown[]> = (call: (...given: Given) => void, delay?: number) => number;

function useLater<Given extends unknown[]>(later: Later<Given>, callOff: (id: number) => void) {
  const waiting = useRef(new Set<number>());
  const hasGone = useRef(false);
  // Usual effects end later than what the list draws, and a call in between would not find it.
  useLayoutEffect(() => {
    const ids = waiting.current;
    hasGone.current = false;
    return () => {
      hasGone.current = true;
      ids.forEach(callOff);
      ids.clear();
    };
  }, [callOff]);
  return useCallback(
    (call: (...given: Given) => void, delay?: number) => {
      if (hasGone.current) return;
      const id = later((...given) => {
        waiting.current.delete(id);
        call(...given);
      }, delay);
      waiting.current.add(id);
    },
    [later],
  );
}

const startTimer: Later<[]> = (call, delay) => setTimeout(call, delay) as unknown as number;
const awaitFrame: Later<[number]> = (call) => requestAnimationFrame(call);
const forgetFrame = (id: number) => cancelAnimationFrame(id);

export const useUnmountAwareTimeout = () => ({ setTimeout: useLater(startTimer, clearTimeout) });
export const useUnmountAwareAnimationFrame = () => ({
  requestAnimationFrame: useLater(awaitFrame, forgetFrame),
});
