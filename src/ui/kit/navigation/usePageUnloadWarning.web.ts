import { useEffect } from 'react';

/**
 * Makes the browser ask for confirmation before the user reloads or closes a tab with unsaved
 * changes.
 */
export function usePageUnloadWarning(shouldWarn: boolean): void {
  useEffect(() => {
    if (!shouldWarn) return undefined;
    const showWarning = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener('beforeunload', showWarning);
    return () => window.removeEventListener('beforeunload', showWarning);
  }, [shouldWarn]);
}
