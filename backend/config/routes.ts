import { z } from 'zod';
import { createPublicRoute } from '../http/route';
import type { Route } from '../http/route';
import { createRemoteConfig } from './values';

/** These routes are public, because the app requests its configuration before the user signs in. */
export const createConfigRoutes = (): Route[] => [
  createPublicRoute('POST', '/api/configs/dynamicGet', ({ body, origin }) => {
    const { keys } = body(z.object({ keys: z.array(z.string()) }));
    const wanted = Object.entries(createRemoteConfig(origin)).filter(([key]) => keys.includes(key));
    return { data: Object.fromEntries(wanted) };
  }),
];
