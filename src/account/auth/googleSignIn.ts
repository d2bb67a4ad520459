import { createId } from '@/platform/ids';

const CLIENT_ID = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID ?? '';
const AUTHORIZATION_URL = 'https://accounts.google.com/o/oauth2/v2/auth';
const OAUTH_STATE_KEY = 'google_sign_in';

/** Returns the nonce in a JSON Web Token (JWT), or undefined if the token is malformed. */
function decodeNonce(token: string): unknown {
  const claims = token.split('.')[1] ?? '';
  try {
    return Object(JSON.parse(atob(claims.replace(/-/g, '+').replace(/_/g, '/')))).nonce;
  } catch {
    return undefined;
  }
}

/**
 * Google sign-in for browsers. Phones use `googleSignIn.native.ts` instead. The browser leaves the
 * page for Google, which redirects to the sign-in page with an id token in the URL's hash.
 */
export const googleSignIn = {
  /** Whether this build has the client id that Google requires. */
  isAvailable: CLIENT_ID !== '',

  /**
   * Leaves the app and opens Google's sign-in page. After the sign-in, Google opens the app again,
   * and `takeReturnedToken` returns the token. Resolves only if the user comes back with the
   * browser's back button.
   */
  login(): Promise<undefined> {
    const requestState = createId();
    sessionStorage.setItem(OAUTH_STATE_KEY, requestState);
    const query = new URLSearchParams({
      client_id: CLIENT_ID,
      redirect_uri: `${location.origin}/setting/sign-in`,
      response_type: 'id_token',
      scope: 'openid email profile',
      state: requestState,
      nonce: requestState,
    });
    location.assign(`${AUTHORIZATION_URL}?${query}`);
    return new Promise((resolve) => {
      window.addEventListener('pageshow', () => resolve(undefined), { once: true });
    });
  },

  /**
   * Returns the id token from the page's URL, if Google has just redirected here. Removes Google's
   * response from the URL. Returns undefined if the user has cancelled the sign-in.
   */
  takeReturnedToken(): string | undefined {
    const redirectParams = new URLSearchParams(globalThis.location?.hash.slice(1));
    const token = redirectParams.get('id_token');
    const isRedirect = token !== null || redirectParams.has('error');
    if (!isRedirect) return undefined;
    // Remove the token from the URL, because users copy URLs and browsers store them in their
    // history.
    history.replaceState(history.state, '', location.pathname);
    const requestState = sessionStorage.getItem(OAUTH_STATE_KEY);
    sessionStorage.removeItem(OAUTH_STATE_KEY);
    if (!token || !requestState) return undefined;
    // Accept only a token that this browser has requested. An attacker could send the user a link
    // with another token.
    const isRequestedHere =
      redirectParams.get('state') === requestState && decodeNonce(token) === requestState;
    return isRequestedHere ? token : undefined;
  },
};
