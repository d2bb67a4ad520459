import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { isWeb } from '@/platform/device';

/**
 * The router remembers the first page of a visit without the keys of its screens, so that the
 * browser's back button would build the whole app anew there. Any change of the state has it
 * remembered whole.
 */
export function useKeepFirstPage(): void {
  const navigation = useNavigationContainerRef();
  useEffect(() => {
    if (!isWeb) return undefined;
    const keep = () => navigation.resetRoot(navigation.getRootState());
    if (navigation.isReady()) keep();
    // The first screen may still be loading.
    return navigation.addListener('ready', keep);
  }, [navigation]);
}
