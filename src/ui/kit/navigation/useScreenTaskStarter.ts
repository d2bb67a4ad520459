import { useNavigation } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { getSessionSignal } from '@/core/events';

export interface StartedScreenTask {
  /**
   * Whether the task is still current: the same user is still on the screen, and has not started
   * the task again. Also false while another screen is in front, because going back would close
   * that screen instead. Check this after each `await`, before opening or closing a screen.
   */
  isStillCurrent: () => boolean;
}

/**
 * Lets a screen check after an `await` whether a task, such as a request to the server, is still
 * current. Returns a function that begins a task. A new task makes the previous task stale, so use
 * one hook for each kind of task.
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
