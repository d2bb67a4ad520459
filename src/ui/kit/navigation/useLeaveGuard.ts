import { useNavigation } from 'expo-router';
// The package's own door to it would bring every kind of navigator along.
import { usePreventRemove } from 'expo-router/build/react-navigation/core/usePreventRemove';
import { useCallback, useRef } from 'react';
import { checkIsLoggedIn } from '@/core/api/storedTokens';
import { goBackOrToTabs } from './goBackOrToTabs';
import { useBrowserBack } from './useBrowserBack';
import { useUnloadQuestion } from './useUnloadQuestion';

/**
 * Keeps the user on the screen while `isGuarded`, whichever way back is taken, and has the screen
 * `ask` instead. What it gets and what the hook returns leaves without another question.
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
    // Whoever was signed out has nothing left to save.
    if (isLeaving.current || !checkIsLoggedIn()) return proceed();
    ask(() => {
      isLeaving.current = true;
      proceed();
    });
  });
  useBrowserBack(isGuarded, () => ask(leave));
  useUnloadQuestion(isGuarded);
  return leave;
}
