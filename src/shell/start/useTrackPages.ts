import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { AppState } from 'react-native';
import { sensorTrack } from '@/core/analytics';

/** Routes of screens that send their own page views, with more details. */
const ROUTES_WITH_OWN_TRACKING = new Set([
  '/',
  '/chat',
  '/chat/chat-bubble',
  '/chat/fullscreenInput',
  '/chat/group',
  '/chat/group/group-info',
  '/chat/group/select-members',
  '/chat/group/setting',
  '/chat/official-detail',
  '/chat/read-receipt-style',
  '/chat/role-detail',
  '/chat/roleEditor',
  '/chat/search',
  '/chat/search/date',
  '/chat/search/filter',
  '/chat/search/member',
  '/chat/search/members',
  '/discover-role/creator-detail',
  '/discover-role/detail',
  '/gift-shop',
  '/gift-shop/cabinet',
  '/gift-shop/cart',
  '/more/assets',
  '/more/creator-home',
  '/more/favorite-detail',
  '/transfer/detail',
  '/trtc/call',
]);

const hasOwnPageTracking = (path: string): boolean =>
  ROUTES_WITH_OWN_TRACKING.has(path) || path === '/community' || path.startsWith('/community/');

/**
 * Reports page views to analytics, except for pages that report their own views. Also sends a
 * separate event whenever the app returns to the foreground.
 */
export function useTrackPages(): void {
  const pathname = usePathname();

  useEffect(() => {
    if (hasOwnPageTracking(pathname)) return;
    sensorTrack.setPathname(pathname);
    sensorTrack.pageView();
  }, [pathname]);

  useEffect(() => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') sensorTrack.startView();
    });
    return () => subscription.remove();
  }, []);
}
