import { getLinkingURL } from 'expo-linking';
import { startOver } from '@/session';

/** The agreement can be read before it is agreed to. */
const WAY_IN = /\/(setting\/(sign-in|phone-login|verify-code)|webview)\b/;

/**
 * Leads to the sign-in. Who is on the way already keeps what was typed: a browser may load the
 * page anew while its user looks for the code in the mail. Its address tells so even before the
 * screen is there. A phone's app that no link has opened begins at the tabs, which lead on.
 */
export function showSignIn(): void {
  const address = getLinkingURL();
  if (address && !WAY_IN.test(address)) startOver('/setting/sign-in');
}
