import { getLinkingURL } from 'expo-linking';
import { openScreenAndCloseOthers } from '@/session';

/** The pages that users can open without being signed in. */
const SIGNED_OUT_PAGES_PATTERN = /\/(setting\/(sign-in|phone-login|verify-code)|webview)\b/;

/**
 * Opens the sign-in screen, unless the user is already on a sign-in page, where this would clear
 * the input. If the app was not opened by a URL, the tabs open the sign-in screen instead.
 */
export function openSignInScreen(): void {
  const url = getLinkingURL();
  if (url && !SIGNED_OUT_PAGES_PATTERN.test(url)) openScreenAndCloseOthers('/setting/sign-in');
}
