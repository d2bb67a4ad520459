import { useEffect } from 'react';

/** A reload or a closed tab would lose what the screen guards: the browser asks, in its own words. */
export function useUnloadQuestion(isGuarded: boolean): void {
  useEffect(() => {
    if (!isGuarded) return undefined;
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, [isGuarded]);
}
