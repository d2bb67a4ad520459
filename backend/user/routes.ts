import { z } from 'zod';
import type { BackendContext } from '../context';
import { notFound } from '../http/errors';
import { createAuthenticatedRoute, createPublicRoute } from '../http/route';
import type { Route } from '../http/route';
import { enableBetaFeatures, profileSchema, readProfile, updateProfile } from './profiles';

/**
 * Creates a route with which tests in another process give users access to beta features. Requests
 * from other machines get a 404.
 */
const createBetaAccessRoute = (context: BackendContext): Route =>
  createPublicRoute('POST', '/testing/beta-user', ({ isLocal, body }) => {
    if (!isLocal) throw notFound();
    enableBetaFeatures(context, body(z.object({ email: z.string() })).email);
  });

export const createUserRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute('GET', '/v1/user/profile', (request) =>
    readProfile(context, request.origin, request.userId),
  ),
  createAuthenticatedRoute('PATCH', '/v1/user/profile', (request) => {
    updateProfile(context, request.origin, request.userId, request.body(profileSchema));
    return readProfile(context, request.origin, request.userId);
  }),

  // The app calls these routes, but this backend does not need their data, so it stores nothing.
  createAuthenticatedRoute('POST', '/v1/user/profile/bind-client-uid', () => ({})),
  createAuthenticatedRoute('PUT', '/v1/ai/settings', () => ({})),
  createAuthenticatedRoute('GET', '/v1/user/screen', () => ({})),
  createAuthenticatedRoute('POST', '/v1/user/user/device/token', () => ({})),
  createAuthenticatedRoute('PATCH', '/v1/user/device/adjust', () => ({})),
  ...(context.testing ? [createBetaAccessRoute(context)] : []),
];
