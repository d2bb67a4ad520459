import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { addBrowserBackButtonListener } from './browserBackButton';

/**
 * Calls `onBack` when the user presses the browser's back button, instead of leaving the page. Only
 * works while `isActive` and while the page has focus.
 */
export function useBrowserBackButton(isActive: boolean, onBack: () => void): void {
  const navigation = useNavigation();
  const handleBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!isActive) return undefined;
    return addBrowserBackButtonListener(
      () => handleBack(),
      () => navigation.isFocused(),
    );
  }, [isActive, navigation]);
}
