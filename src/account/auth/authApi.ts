import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { CHINA_CALLING_CODE } from '../verify-code/phoneCode';
import { SignInTokens } from './signInTokens';

/*
 * Requests for signing in and for managing the account. Most functions are named like the server's
 * endpoints, so "get" can also mean that the server sends a code to the user.
 */

/** The ways to sign in, with their names in analytics events. */
export type SignInMethod = 'email' | 'mobile_phone_number' | 'google' | 'apple';

interface SignInResponse {
  /** Whether this sign-in has created the account. */
  isSignUp: boolean;
  profile: { uid: string };
}

/** A sign-in that the server has accepted, without its tokens. */
export interface SignInDetails extends SignInResponse {
  /** A name to suggest during the registration. Only sign-ins with Apple have it. */
  givenName?: string;
  /**
   * Whether this sign-in has linked the account to an account of the sibling app. Only set when
   * the app continues an interrupted sign-in after a restart.
   */
  isRebound?: boolean;
}

/** A sign-in that the server has accepted. */
export interface SignInDetailsWithTokens extends SignInDetails {
  tokens: SignInTokens;
}

const post = <T = unknown>(path: string, body: object): Promise<T> =>
  apiClient.post<T>(`/v1/auth/${path}`, body);

/**
 * Sends a sign-in request, but does not store the tokens or show errors. The caller stores the
 * tokens or shows the error, unless the user has cancelled the sign-in in the meantime.
 */
async function sendSignInRequest(path: string, body: object): Promise<SignInDetailsWithTokens> {
  let tokens: SignInTokens | undefined;
  const onTokens = (storeTokens: () => void) => {
    tokens = SignInTokens.createUnstored(storeTokens);
  };
  const options = { ...WITHOUT_ERROR_TOASTS, onTokens };
  const response = await apiClient.post<SignInResponse>(`/v1/auth/${path}`, body, options);
  if (!tokens) throw new Error('The server sent no tokens');
  return { ...response, tokens };
}

/**
 * Makes the server send a code by SMS, to sign in or to add the phone number to an account. The
 * number must be from mainland China. `captchaVerifyParam` is the user's solution of the captcha.
 */
export const getSmsWithCaptcha = (mobilePhoneNumber: string, captchaVerifyParam: string) =>
  post('loginOrSignup/sms/getWithCaptcha', {
    areaCode: CHINA_CALLING_CODE,
    mobilePhoneNumber,
    captchaVerifyParam,
  });

export const verifySmsCode = (areaCode: string, mobilePhoneNumber: string, verifyCode: string) =>
  sendSignInRequest('loginOrSignup/sms/verify', { areaCode, mobilePhoneNumber, verifyCode });

/** Makes the server send a sign-in code to this e-mail address. Does not return the code. */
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

/** Adds a phone number to the signed-in account. */
export const smsBind = (binding: {
  verifyCode: string;
  areaCode: string;
  mobilePhoneNumber: string;
  replaceOwner: boolean;
}) => post('bind/sms', binding);

/**
 * Schedules the deletion of the account on the server, and ends all its sessions. Signing in before
 * the end of the delay stops the deletion.
 */
export const cancelAccount = (delaySeconds: number) => post('cancelAccount', { delaySeconds });

/** Stops the deletion of an account and signs its owner in. */
export const abortCancelAccount = (token: string) =>
  sendSignInRequest('loginAndAbortAccountCancellation', { token });
