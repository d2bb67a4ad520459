import { getLinkingURL } from 'expo-linking';
import { openAsOnlyScreen } from '@/session';

/** The pages that users can open without being signed in. */
const SIGNED_OUT_PAGES_PATTERN = /\/(setting\/(sign-in|phone-login|verify-code)|webview)\b/;

/**
 * Opens the sign-in screen, unless the user is already on a sign-in page. A browser may reload a
 * sign-in page while the user looks for the code in the e-mails, and the input must not be lost. On
 * phones, there is no URL unless a link has opened the app. This function then does nothing,
 * because the tabs redirect to the sign-in screen.
 */
export function openSignInScreen(): void {
  const url = getLinkingURL();
  if (url && !SIGNED_OUT_PAGES_PATTERN.test(url)) openAsOnlyScreen('/setting/sign-in');
}
