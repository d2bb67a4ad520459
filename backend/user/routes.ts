import { z } from 'zod';
import type { Context } from '../context';
import { notFound } from '../http/errors';
import { publicRoute, userRoute } from '../http/route';
import type { Route } from '../http/route';
import { enableBetaFeatures, profileSchema, readProfile, updateProfile } from './profiles';

/**
 * Creates a route with which tests in another process give users access to beta features. Requests
 * from other machines get a 404.
 */
const createBetaUserRoute = (context: Context): Route =>
  publicRoute('POST', '/testing/beta-user', ({ isLocal, body }) => {
    if (!isLocal) throw notFound();
    enableBetaFeatures(context, body(z.object({ email: z.string() })).email);
  });

export const createUserRoutes = (context: Context): Route[] => [
  userRoute('GET', '/v1/user/profile', (request) =>
    readProfile(context, request.origin, request.userId),
  ),
  userRoute('PATCH', '/v1/user/profile', (request) => {
    updateProfile(context, request.origin, request.userId, request.body(profileSchema));
    return readProfile(context, request.origin, request.userId);
  }),

  // The app sends these requests to report its settings, open screen and device. This backend does
  // not need the information, so it stores nothing.
  userRoute('POST', '/v1/user/profile/bind-client-uid', () => ({})),
  userRoute('PUT', '/v1/ai/settings', () => ({})),
  userRoute('GET', '/v1/user/screen', () => ({})),
  userRoute('POST', '/v1/user/user/device/token', () => ({})),
  userRoute('PATCH', '/v1/user/device/adjust', () => ({})),
  ...(context.testing ? [createBetaUserRoute(context)] : []),
];
