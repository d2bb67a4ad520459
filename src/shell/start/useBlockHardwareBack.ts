import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { BackHandler } from 'react-native';

/** Where Android's back button does nothing: on the tabs, and where a step back would lose work. */
const BLOCKED = new Set([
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
    if (!BLOCKED.has(pathname)) return;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => true);
    return () => subscription.remove();
  }, [pathname]);
}
