import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { BackHandler } from 'react-native';

/**
 * Routes on which Android's back button does nothing: the tabs, the registration, voice calls, and
 * screens that can have unsaved changes.
 */
const ROUTES_WITHOUT_HARDWARE_BACK = new Set([
  '/',
  '/discover-role',
  '/moments',
  '/me',
  '/chat/memories',
  '/more/preference',
  '/register/profile',
  '/register/source',
  '/register/username',
  '/trtc/call',
]);

export function useBlockHardwareBack(): void {
  const pathname = usePathname();
  useEffect(() => {
    if (!ROUTES_WITHOUT_HARDWARE_BACK.has(pathname)) return;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => true);
    return () => subscription.remove();
  }, [pathname]);
}
