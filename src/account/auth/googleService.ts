import { createId } from '@/platform/ids';

const CLIENT_ID = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID ?? '';
const ASK = 'https://accounts.google.com/o/oauth2/v2/auth';
const SECRET_KEY = 'google_sign_in';

/** What stands in the middle of a signed token. */
function readClaims(token: string): { nonce?: string } {
  const claims = token.split('.')[1] ?? '';
  return JSON.parse(atob(claims.replace(/-/g, '+').replace(/_/g, '/')));
}

/**
 * Sign in with Google, in a browser: the page goes to Google and is called again at the address of
 * the sign-in, with the id token behind it.
 */
export const googleService = {
  /** Only a build that knows its client id can ask. */
  isAvailable: CLIENT_ID !== '',

  /** Answers the id token where the page stays, and rejects when the user comes back without one. */
  login(): Promise<string> {
    const secret = createId();
    sessionStorage.setItem(SECRET_KEY, secret);
    const question = new URLSearchParams({
      client_id: CLIENT_ID,
      redirect_uri: `${location.origin}/setting/sign-in`,
      response_type: 'id_token',
      scope: 'openid email profile',
      state: secret,
      nonce: secret,
    });
    location.assign(`${ASK}?${question}`);
    return new Promise((_, reject) => {
      const stepBack = () => reject(new Error('The user came back from Google'));
      window.addEventListener('pageshow', stepBack, { once: true });
    });
  },

  /** The id token with which Google has called this page, once. */
  takeReturnedToken(): string | undefined {
    const answer = new URLSearchParams(globalThis.location?.hash.slice(1));
    const token = answer.get('id_token');
    if (!token) return undefined;
    // It must not stay in the address, which people copy and the browser remembers.
    history.replaceState(history.state, '', location.pathname);
    const secret = sessionStorage.getItem(SECRET_KEY);
    sessionStorage.removeItem(SECRET_KEY);
    // Anybody can write a link with a token; only this visit knows what it asked with.
    const isOurs = !!secret && answer.get('state') === secret && readClaims(token).nonce === secret;
    return isOurs ? token : undefined;
  },
};
