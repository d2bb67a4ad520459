import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import {
  addBrowserBackButtonListener,
  getBrowserHistoryPosition,
  preventExitOnBackButton,
  type BrowserBackButtonListener,
} from './browserHistory';

/**
 * Calls `onBack` when the user presses the browser's back button, instead of leaving the page. Only
 * works while `isActive` and while the page has focus.
 */
export function useBrowserBackButton(isActive: boolean, onBack: () => void): void {
  const navigation = useNavigation();
  const handleBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!isActive) return undefined;
    const listener: BrowserBackButtonListener = {
      onBack: () => handleBack(),
      isPageFocused: () => navigation.isFocused(),
    };
    const removeListener = addBrowserBackButtonListener(listener);
    // The router adds a new page to the history only after the page has rendered, so wait before
    // reading the page's position.
    const timer = setTimeout(() => {
      preventExitOnBackButton();
      listener.position = getBrowserHistoryPosition();
    });
    return () => {
      clearTimeout(timer);
      removeListener();
    };
  }, [isActive, navigation]);
}
