import { useNavigation } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { getSessionSignal } from '@/core/events';

export interface ScreenWork {
  /**
   * Whether the same user is still on the screen on which the work began, and has begun nothing
   * newer of its kind. Ask before each step that opens or closes a screen.
   */
  isHere: () => boolean;
}

/**
 * Work that a press begins and that ends after a wait; one hook for each kind of work.
 *
 *     const begin = useScreenWork();
 *     const save = async () => {
 *       const { isHere } = begin();
 *       await sendToServer();
 *       if (isHere()) goBackOrToTabs();
 *     };
 */
export function useScreenWork(): () => ScreenWork {
  const navigation = useNavigation();
  const newest = useRef(0);
  // A sheet or page that has closed has nothing left to do.
  useEffect(() => () => void (newest.current += 1), []);

  return useCallback(() => {
    const own = (newest.current += 1);
    const session = getSessionSignal();
    return {
      isHere: () => own === newest.current && !session.aborted && navigation.isFocused(),
    };
  }, [navigation]);
}
