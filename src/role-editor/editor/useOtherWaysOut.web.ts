import { useEffect } from 'react';

/** Ways out beside those that ask about unsaved changes: a reload and a closed tab ask too. */
export function useOtherWaysOut({ isChanged }: { isChanged: boolean; leave: () => void }): void {
  useEffect(() => {
    if (!isChanged) return undefined;
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, [isChanged]);
}
