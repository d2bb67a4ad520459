import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { focusPageTitle } from './focusPageTitle';

/**
 * Restores the keyboard focus when the user goes back to a page, because browsers remove the focus
 * from covered pages. Leaves out text fields, because they would open the on-screen keyboard.
 */
export function useRestoreFocusInBrowsers(): void {
  const navigation = useNavigationContainerRef();

  useEffect(() => {
    /** Maps the key of each page to the element that last had the focus. */
    const lastFocused = new Map<string, HTMLElement>();
    const getCurrentPage = () => {
      // Check `isReady`, because a field with `autoFocus` can get the focus before the navigation
      // is ready.
      const route = navigation.isReady() ? navigation.getCurrentRoute() : undefined;
      return (route as { key: string } | undefined)?.key ?? '';
    };

    const rememberFocus = ({ target }: FocusEvent) => {
      const element = target as HTMLElement;
      const isRestorable = element.matches(':focus-visible:not(input, textarea)');
      if (isRestorable) lastFocused.set(getCurrentPage(), element);
      else lastFocused.delete(getCurrentPage());
    };
    const restoreFocus = () => {
      for (const [page, element] of lastFocused) {
        if (!element.isConnected) lastFocused.delete(page);
      }
      const element = lastFocused.get(getCurrentPage());
      const isFocusFree = document.activeElement === document.body;
      if (!element) focusPageTitle();
      else if (isFocusFree) element.focus({ preventScroll: true });
    };

    document.addEventListener('focusin', rememberFocus);
    // `restoreFocus` searches for the visible title. Before the next paint, this search would force
    // an additional layout calculation.
    const unsubscribe = navigation.addListener('state', () =>
      requestAnimationFrame(() => setTimeout(restoreFocus)),
    );
    return () => {
      document.removeEventListener('focusin', rememberFocus);
      unsubscribe();
    };
  }, [navigation]);
}
