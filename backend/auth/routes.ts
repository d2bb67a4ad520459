import { z } from 'zod';
import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';
import { createAuthenticatedRoute, createPublicRoute } from '../http/route';
import type { Route } from '../http/route';
import {
  cancelDeletionAndSignIn,
  scheduleAccountDeletion,
  findAccount,
  signIn,
  startAccountDeletionTimer,
} from './accounts';
import { checkVerificationCode, sendVerificationCode } from './verificationCodes';
import { identityTokenIssuers, verifyIdentityTokenAndGetUserId } from './identityTokens';
import { refreshSession } from './sessions';
import { createAccountLinkingRoutes } from './siblingAppAccounts';
import { welcomeRewardRoute } from './welcomeReward';

const emailAddressSchema = z
  .string()
  .max(254)
  .transform((text) => text.trim().toLowerCase());
const phoneNumberFields = {
  areaCode: z.string().regex(/^\d{1,4}$/),
  mobilePhoneNumber: z.string().regex(/^\d{5,15}$/),
};
const verificationCodeSchema = z.string().max(10);

const toFullPhoneNumber = (body: { areaCode: string; mobilePhoneNumber: string }) =>
  `+${body.areaCode}${body.mobilePhoneNumber}`;

export function createAuthRoutes(context: BackendContext): Route[] {
  startAccountDeletionTimer(context);
  return [
    createPublicRoute('POST', '/v1/auth/loginOrSignup/email/get', (request) => {
      const { email } = request.body(z.object({ email: emailAddressSchema }));
      if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) {
        throw new ApiError(400, 'EmailInvalid', { toast: 'emailInvalid' });
      }
      sendVerificationCode(context, email, 6);
    }),
    createPublicRoute('POST', '/v1/auth/loginOrSignup/email/verify', (request) => {
      const { email, code } = request.body(
        z.object({ email: emailAddressSchema, code: verificationCodeSchema }),
      );
      checkVerificationCode(context, email, code);
      return signIn(context, request, 'email', email);
    }),
    createPublicRoute('POST', '/v1/auth/loginOrSignup/sms/getWithCaptcha', (request) => {
      const body = request.body(
        z.object({ ...phoneNumberFields, captchaVerifyParam: z.string().min(1) }),
      );
      sendVerificationCode(context, toFullPhoneNumber(body), 4);
    }),
    createPublicRoute('POST', '/v1/auth/loginOrSignup/sms/verify', (request) => {
      const body = request.body(
        z.object({ ...phoneNumberFields, verifyCode: verificationCodeSchema }),
      );
      checkVerificationCode(context, toFullPhoneNumber(body), body.verifyCode);
      return signIn(context, request, 'phone', toFullPhoneNumber(body));
    }),
    createPublicRoute('POST', '/v1/auth/loginOrSignup/google', async (request) => {
      const { idToken } = request.body(z.object({ idToken: z.string() }));
      const { google } = context.clientIds;
      const subject = await verifyIdentityTokenAndGetUserId(
        identityTokenIssuers.google,
        google,
        idToken,
        context.now(),
      );
      return signIn(context, request, 'google_id', subject);
    }),
    createPublicRoute('POST', '/v1/auth/loginOrSignup/apple', async (request) => {
      const { identityToken } = request.body(z.object({ identityToken: z.string() }));
      const { apple } = context.clientIds;
      const subject = await verifyIdentityTokenAndGetUserId(
        identityTokenIssuers.apple,
        apple,
        identityToken,
        context.now(),
      );
      return signIn(context, request, 'apple_id', subject);
    }),
    createAuthenticatedRoute('POST', '/v1/auth/bind/sms', (request) => {
      const body = request.body(
        z.object({ ...phoneNumberFields, verifyCode: verificationCodeSchema }),
      );
      checkVerificationCode(context, toFullPhoneNumber(body), body.verifyCode);
      const owner = findAccount(context, 'phone', toFullPhoneNumber(body));
      if (owner && owner.id !== request.userId) {
        throw new ApiError(400, 'PhoneTaken', { code: 1005, toast: 'phoneTaken' });
      }
      context.db
        .prepare('UPDATE users SET phone = ? WHERE id = ?')
        .run(toFullPhoneNumber(body), request.userId);
    }),
    createAuthenticatedRoute('POST', '/v1/auth/cancelAccount', (request) => {
      const shape = z.object({ delaySeconds: z.number().int().min(0) });
      scheduleAccountDeletion(context, request.userId, request.body(shape).delaySeconds);
    }),
    createPublicRoute('POST', '/v1/auth/loginAndAbortAccountCancellation', (request) => {
      const { token } = request.body(z.object({ token: z.string() }));
      return cancelDeletionAndSignIn(context, request, token);
    }),
    createPublicRoute('POST', '/app_auth_tokens.refresh', (request) =>
      refreshSession(context, request.headers['x-zarp-refresh-token']?.toString() ?? ''),
    ),
    ...createAccountLinkingRoutes(context),
    welcomeRewardRoute(context),
  ];
}
