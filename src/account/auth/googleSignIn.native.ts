import { GoogleSignin } from '@react-native-google-signin/google-signin';
import { isAndroid } from '@/core/app';

const webClientId = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID;

if (webClientId) {
  GoogleSignin.configure({
    webClientId,
    iosClientId: process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID,
    offlineAccess: true,
    forceCodeForRefreshToken: true,
    profileImageSize: 120,
  });
}

/** Sign-in with Google, using the system's sign-in dialog. */
export const googleSignIn = {
  /** Whether this build has the client ids that Google requires. */
  isAvailable: !!webClientId,

  /** Resolves to the user's id token, or to undefined if the user has closed Google's dialog. */
  async login(): Promise<string | undefined> {
    if (isAndroid) await GoogleSignin.hasPlayServices();
    // Sign out of Google first. Otherwise, Android uses the last account without asking the user.
    await GoogleSignin.signOut().catch(() => undefined);
    const { data } = await GoogleSignin.signIn();
    if (!data) return undefined;
    if (!data.idToken) throw new Error('Google登录失败：未获取到idToken');
    return data.idToken;
  },

  /**
   * Always returns undefined, because phones get the token from `login`. Only browsers return from
   * Google with a token in the URL.
   */
  takeReturnedToken: (): string | undefined => undefined,
};
