import { useNavigation } from 'expo-router';
// Import only this file, because the whole package also contains the code of unused navigators.
import { usePreventRemove } from 'expo-router/build/react-navigation/core/usePreventRemove';
import { useCallback, useRef } from 'react';
import { checkIsLoggedIn } from '@/core/api/storedTokens';
import { goBackOrToTabs } from './goBackOrToTabs';
import { useBrowserBackButton } from './useBrowserBackButton';
import { usePageUnloadWarning } from './usePageUnloadWarning';

const stayOnScreen = () => undefined;

/**
 * While `isGuarded` is true, the user stays on the screen unless `ask` calls `leave`. Returns a
 * function that leaves without asking.
 */
export function useLeaveGuard(
  isGuarded: boolean,
  ask: (leave: () => void) => void = stayOnScreen,
): () => void {
  const navigation = useNavigation();
  const isLeaving = useRef(false);
  const leaveWithoutAsking = useCallback(() => {
    isLeaving.current = true;
    goBackOrToTabs();
  }, []);

  usePreventRemove(isGuarded, ({ data }) => {
    const proceed = () => navigation.dispatch(data.action);
    // After a sign-out, the changes can no longer be saved, so leave without asking.
    if (isLeaving.current || !checkIsLoggedIn()) return proceed();
    ask(() => {
      isLeaving.current = true;
      proceed();
    });
  });
  useBrowserBackButton(isGuarded, () => ask(leaveWithoutAsking));
  usePageUnloadWarning(isGuarded);
  return leaveWithoutAsking;
}
