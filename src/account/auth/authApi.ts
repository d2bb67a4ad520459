import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';

/** The ways to sign in, with their names in analytics events. */
export type SignInMethod = 'email' | 'mobile_phone_number' | 'google' | 'apple';

/**
 * The tokens of a sign-in. The user is signed in while the tokens are stored. Before that, and
 * after `takeBack`, only this object contains the tokens.
 */
export class SignInTokens {
  private storeTokens: (() => void) | undefined;

  /**
   * `storeTokens` is a function that stores the tokens. Leave it out if the tokens are stored
   * already.
   */
  constructor(storeTokens?: () => void) {
    this.storeTokens = storeTokens;
  }

  /** Whether only this object contains the tokens. The user can then still sign in with them. */
  get canBeStored(): boolean {
    return this.storeTokens !== undefined;
  }

  store(): void {
    this.storeTokens?.();
    this.storeTokens = undefined;
  }

  /**
   * Signs the user out by removing the stored tokens, and keeps the tokens in this object. All
   * other data stays on the device. Until the app closes, the user can continue the sign-in.
   */
  takeBack(): void {
    this.storeTokens = apiClient.setTokensAside();
  }
}

/** The server's response about the account that signs in. */
export interface SignInAccount {
  /** Whether this sign-in has created the account. */
  isSignUp: boolean;
  profile: { uid: string };
  /**
   * Whether the app has joined this account with an account of the sibling app. Undefined until the
   * app has tried this. The code for joining accounts works only once, so the result is kept here
   * for a second attempt to sign in.
   */
  isRebound?: boolean;
  /** The user's first name from Apple. */
  givenName?: string;
}

export interface SignInReply extends SignInAccount {
  tokens: SignInTokens;
}

const post = <T = unknown>(path: string, body: object): Promise<T> =>
  apiClient.post<T>(`/v1/auth/${path}`, body);

/**
 * Sends a sign-in request. Does not store the tokens or show errors, because the user may have
 * chosen another way to sign in by the time the server responds.
 */
async function sendSignInRequest(path: string, body: object): Promise<SignInReply> {
  let storeTokens: (() => void) | undefined;
  const onTokens = (store: () => void) => {
    storeTokens = store;
  };
  const options = { ...WITHOUT_ERROR_TOASTS, onTokens };
  const account = await apiClient.post<SignInAccount>(`/v1/auth/${path}`, body, options);
  return { ...account, tokens: new SignInTokens(storeTokens) };
}

export const getSmsWithCaptcha = (mobilePhoneNumber: string, captchaVerifyParam: string) =>
  post('loginOrSignup/sms/getWithCaptcha', {
    areaCode: '86',
    mobilePhoneNumber,
    captchaVerifyParam,
  });

export const verifySmsCode = (areaCode: string, mobilePhoneNumber: string, verifyCode: string) =>
  sendSignInRequest('loginOrSignup/sms/verify', { areaCode, mobilePhoneNumber, verifyCode });

export const getEmailCode = (email: string) => post('loginOrSignup/email/get', { email });

export const verifyEmailCode = (email: string, code: string) =>
  sendSignInRequest('loginOrSignup/email/verify', { email, code });

export const googleLoginOrSignup = (idToken: string) =>
  sendSignInRequest('loginOrSignup/google', { idToken });

export interface AppleCredentials {
  authorizationCode: string;
  identityToken: string;
  userIdentifier: string;
}

export const appleLoginOrSignup = (credentials: AppleCredentials) =>
  sendSignInRequest('loginOrSignup/apple', credentials);

/** Binds a phone number to the signed-in account. */
export const smsBind = (binding: {
  verifyCode: string;
  areaCode: string;
  mobilePhoneNumber: string;
  replaceOwner: boolean;
}) => post('bind/sms', binding);

/**
 * Schedules the deletion of the account on the server. Signing in before the end of the delay
 * cancels the deletion.
 */
export const cancelAccount = (delaySeconds: number) => post('cancelAccount', { delaySeconds });

/** Stops the deletion of an account and signs its owner in. */
export const abortCancelAccount = (token: string) =>
  sendSignInRequest('loginAndAbortAccountCancellation', { token });
