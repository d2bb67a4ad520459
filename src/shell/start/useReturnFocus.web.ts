import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { focusTitle } from './focusTitle';

/**
 * The browser takes the focus from a page that another one covers. Whoever goes by keyboard finds
 * it again on the way back, and at the title of a page that is new. Text fields are left out: they
 * would bring up a phone's keyboard.
 */
export function useReturnFocus(): void {
  const navigation = useNavigationContainerRef();

  useEffect(() => {
    const lastStops = new Map<string, HTMLElement>();
    const currentPage = () => {
      // A field that takes the focus by itself does so while its page is still being put up.
      const route = navigation.isReady() ? navigation.getCurrentRoute() : undefined;
      return (route as { key: string } | undefined)?.key ?? '';
    };

    const remember = ({ target }: FocusEvent) => {
      const stop = target as HTMLElement;
      if (stop.matches(':focus-visible:not(input, textarea)')) lastStops.set(currentPage(), stop);
      else lastStops.delete(currentPage());
    };
    const giveBack = () => {
      for (const [page, stop] of lastStops) if (!stop.isConnected) lastStops.delete(page);
      const lastStop = lastStops.get(currentPage());
      if (!lastStop) focusTitle();
      else if (document.activeElement === document.body) lastStop.focus({ preventScroll: true });
    };

    document.addEventListener('focusin', remember);
    // Looking for it has the browser lay out the page, which is not drawn yet.
    const stopListening = navigation.addListener('state', () =>
      requestAnimationFrame(() => setTimeout(giveBack)),
    );
    return () => {
      document.removeEventListener('focusin', remember);
      stopListening();
    };
  }, [navigation]);
}
