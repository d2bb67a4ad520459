import { getLinkingURL } from 'expo-linking';
import { startOver } from '@/session';

const WAY_IN = /\/setting\/(sign-in|verify-code)\b/;

/**
 * Leads to the sign-in. Who is on the way already keeps what was typed: a browser may load the
 * page anew while its user looks for the code in the mail. Its address tells so even before the
 * screen is there.
 */
export function showSignIn(): void {
  if (!WAY_IN.test(getLinkingURL() ?? '')) startOver('/setting/sign-in');
}
