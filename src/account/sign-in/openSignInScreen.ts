import { getLinkingURL } from 'expo-linking';
import { openAsOnlyScreen } from '@/session';

/** The pages that users can open without being signed in. */
const SIGNED_OUT_PAGES_PATTERN = /\/(setting\/(sign-in|phone-login|verify-code)|webview)\b/;

/**
 * Opens the sign-in screen. Does nothing if the user is already on a sign-in page, because
 * reopening the screen would clear the input. Also does nothing on phones, unless a link has opened
 * the app: there, the tabs redirect to the sign-in screen.
 */
export function openSignInScreen(): void {
  const url = getLinkingURL();
  if (url && !SIGNED_OUT_PAGES_PATTERN.test(url)) openAsOnlyScreen('/setting/sign-in');
}
