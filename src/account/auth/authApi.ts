import { apiClient, QUIETLY } from '@/core/api';

/** By what somebody signs in, as events name it. */
export type SignInMethod = 'email' | 'mobile_phone_number' | 'google' | 'apple';

/** What every way to sign in answers. */
export interface SignInReply {
  /** The account was made just now. */
  isSignUp: boolean;
  profile: { uid: string };
  /** Noted here for a second try: an account of the sibling app was joined, whose code serves once. */
  isRebound?: boolean;
  /** What the provider calls a new user. */
  givenName?: string;
  /** There until the tokens are stored, which opens the app to the account. */
  storeTokens?: () => void;
}

const post = <T = unknown>(path: string, body: object): Promise<T> =>
  apiClient.post<T>(`/v1/auth/${path}`, body);

/**
 * Stores and says nothing by itself: by the time of the answer, its user may have turned to another
 * way in.
 */
async function signIn(path: string, body: object): Promise<SignInReply> {
  let storeTokens: SignInReply['storeTokens'];
  const onTokens = (storeThem: () => void) => {
    storeTokens = storeThem;
  };
  const options = { ...QUIETLY, onTokens };
  const reply = await apiClient.post<SignInReply>(`/v1/auth/${path}`, body, options);
  return { ...reply, storeTokens };
}

export const getSmsWithCaptcha = (mobilePhoneNumber: string, captchaVerifyParam: string) =>
  post('loginOrSignup/sms/getWithCaptcha', {
    areaCode: '86',
    mobilePhoneNumber,
    captchaVerifyParam,
  });

export const verifySmsCode = (areaCode: string, mobilePhoneNumber: string, verifyCode: string) =>
  signIn('loginOrSignup/sms/verify', { areaCode, mobilePhoneNumber, verifyCode });

export const getEmailCode = (email: string) => post('loginOrSignup/email/get', { email });

export const verifyEmailCode = (email: string, code: string) =>
  signIn('loginOrSignup/email/verify', { email, code });

export const googleLoginOrSignup = (idToken: string) => signIn('loginOrSignup/google', { idToken });

export interface AppleCredentials {
  authorizationCode: string;
  identityToken: string;
  userIdentifier: string;
}

export const appleLoginOrSignup = (credentials: AppleCredentials) =>
  signIn('loginOrSignup/apple', credentials);

/** Gives the signed-in account a phone number. */
export const smsBind = (binding: {
  verifyCode: string;
  areaCode: string;
  mobilePhoneNumber: string;
  replaceOwner: boolean;
}) => post('bind/sms', binding);

/** The account ends after the delay, unless its owner signs in again before. */
export const cancelAccount = (delaySeconds: number) => post('cancelAccount', { delaySeconds });

export const abortCancelAccount = (token: string) =>
  signIn('loginAndAbortAccountCancellation', { token });
