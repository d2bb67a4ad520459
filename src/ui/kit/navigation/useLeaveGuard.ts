import { useNavigation } from 'expo-router';
// Import this file directly. The package's main entry point would also load every kind of
// navigator.
import { usePreventRemove } from 'expo-router/build/react-navigation/core/usePreventRemove';
import { useCallback, useRef } from 'react';
import { checkIsLoggedIn } from '@/core/api/storedTokens';
import { goBackOrToTabs } from './goBackOrToTabs';
import { useBrowserBackButton } from './useBrowserBackButton';
import { usePageUnloadWarning } from './usePageUnloadWarning';

/**
 * While `isGuarded` is true, calls `ask` when the user tries to leave the screen in any way. `ask`
 * receives a function that leaves the screen. The hook returns a function that leaves the screen
 * without asking.
 */
export function useLeaveGuard(isGuarded: boolean, ask: (leave: () => void) => void): () => void {
  const navigation = useNavigation();
  const isLeaving = useRef(false);
  const leave = useCallback(() => {
    isLeaving.current = true;
    goBackOrToTabs();
  }, []);

  usePreventRemove(isGuarded, ({ data }) => {
    const proceed = () => navigation.dispatch(data.action);
    // After a sign-out, there are no changes left to save, so leave without asking.
    if (isLeaving.current || !checkIsLoggedIn()) return proceed();
    ask(() => {
      isLeaving.current = true;
      proceed();
    });
  });
  useBrowserBackButton(isGuarded, () => ask(leave));
  usePageUnloadWarning(isGuarded);
  return leave;
}
