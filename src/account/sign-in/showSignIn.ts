import { getLinkingURL } from 'expo-linking';
import { startOver } from '@/session';

/** The pages that users can open without being signed in. */
const SIGN_IN_PAGES = /\/(setting\/(sign-in|phone-login|verify-code)|webview)\b/;

/**
 * Opens the sign-in screen, unless the user is on one of its pages already. Browsers may reload
 * such a page while the user looks for the code in their e-mails, and the input must not be lost.
 * On phones, the URL is missing if no link has opened the app. Then the tabs redirect to the
 * sign-in screen.
 */
export function showSignIn(): void {
  const address = getLinkingURL();
  if (address && !SIGN_IN_PAGES.test(address)) startOver('/setting/sign-in');
}
