import { useNavigation } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { startSessionWork, type SessionWork } from '@/core/events';

export interface ScreenWork extends SessionWork {
  /**
   * Whether the same user is still on the screen on which the work began, and has begun nothing
   * newer of its kind.
   */
  isHere: () => boolean;
  /** Does what concerns the screen: goes on, closes, opens. Does nothing when `isHere` says no. */
  ifHere: (act: () => void) => void;
}

/**
 * Work that a press begins and that ends after a wait; one hook for each kind of work.
 *
 *     const begin = useScreenWork();
 *     const save = async () => {
 *       const work = begin();
 *       await work.during(sendToServer());
 *       work.ifHere(goBackOrToTabs);
 *     };
 */
export function useScreenWork(): () => ScreenWork {
  const navigation = useNavigation();
  const newest = useRef(0);
  // A sheet or page that has closed has nothing left to do.
  useEffect(() => () => void (newest.current += 1), []);

  return useCallback(() => {
    const own = (newest.current += 1);
    const session = startSessionWork();
    const isHere = () => own === newest.current && !session.isOutlived() && navigation.isFocused();
    return { ...session, isHere, ifHere: (act) => void (isHere() && act()) };
  }, [navigation]);
}
