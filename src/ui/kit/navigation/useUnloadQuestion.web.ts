import { useEffect } from 'react';

/** Lets the browser ask before a reload or a closed tab discards unsaved changes. */
export function useUnloadQuestion(isGuarded: boolean): void {
  useEffect(() => {
    if (!isGuarded) return undefined;
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, [isGuarded]);
}
