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
    if (isWeb) navigation.resetRoot(navigation.getRootState());
  }, [navigation]);
}
