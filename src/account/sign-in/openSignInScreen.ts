import { getLinkingURL } from 'expo-linking';
import { openScreenAndCloseOthers } from '@/session';

/** The pages that users can open without being signed in. */
const SIGNED_OUT_PAGES_PATTERN = /\/(setting\/(sign-in|phone-login|verify-code)|webview)\b/;

/**
 * Opens the sign-in screen if a link has opened a page that requires a sign-in. Without a link, the
 * app starts with the tabs, which already redirect signed-out users to the sign-in screen.
 */
export function openSignInScreen(): void {
  const url = getLinkingURL();
  if (url && !SIGNED_OUT_PAGES_PATTERN.test(url)) openScreenAndCloseOthers('/setting/sign-in');
}
