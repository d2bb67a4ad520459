import { useNavigation } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { getSessionSignal } from '@/core/events';

export interface StartedScreenTask {
  /**
   * Check this after each `await`, before opening or closing a screen. Returns false while another
   * screen is in front, after a sign-out, and if the user has started the task again.
   */
  isStillCurrent: () => boolean;
}

/**
 * Returns a function that begins a task, such as a request to the server. A new task makes the
 * previous task stale, so use one hook for each kind of task.
 *
 *     const startScreenTask = useScreenTaskStarter();
 *     const save = async () => {
 *       const { isStillCurrent } = startScreenTask();
 *       await sendToServer();
 *       if (isStillCurrent()) goBackOrToTabs();
 *     };
 */
export function useScreenTaskStarter(): () => StartedScreenTask {
  const navigation = useNavigation();
  const latestTaskId = useRef(0);
  useEffect(
    () => () => {
      // The screen has unmounted. The new id makes `isStillCurrent` return false for all tasks of
      // the screen.
      latestTaskId.current += 1;
    },
    [],
  );

  return useCallback(() => {
    latestTaskId.current += 1;
    const taskId = latestTaskId.current;
    const sessionSignal = getSessionSignal();
    return {
      isStillCurrent: () =>
        taskId === latestTaskId.current && !sessionSignal.aborted && navigation.isFocused(),
    };
  }, [navigation]);
}
