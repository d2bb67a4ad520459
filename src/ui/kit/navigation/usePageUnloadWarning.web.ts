import { useEffect } from 'react';

/** Lets the browser ask before a reload or a closed tab discards unsaved changes. */
export function usePageUnloadWarning(shouldWarn: boolean): void {
  useEffect(() => {
    if (!shouldWarn) return undefined;
    const showWarning = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener('beforeunload', showWarning);
    return () => window.removeEventListener('beforeunload', showWarning);
  }, [shouldWarn]);
}
