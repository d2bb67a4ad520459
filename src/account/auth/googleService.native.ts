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

/** Sign in with Google, through the phone's own dialog. */
export const googleService = {
  /** Only a build that knows its client ids can ask. */
  isAvailable: !!webClientId,

  async login(): Promise<string> {
    if (isAndroid) await GoogleSignin.hasPlayServices();
    // Android would take the account of the last time, and ask nobody.
    await GoogleSignin.signOut().catch(() => undefined);
    const { data } = await GoogleSignin.signIn();
    if (!data?.idToken) throw new Error('Google登录失败：未获取到idToken');
    return data.idToken;
  },

  /** Only a browser is sent away and back. */
  takeReturnedToken: (): string | undefined => undefined,
};
