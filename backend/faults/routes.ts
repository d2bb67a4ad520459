import { z } from 'zod';
import type { BackendContext } from '../context';
import { notFound } from '../http/errors';
import { createPublicRoute } from '../http/route';
import type { Route } from '../http/route';

const DAY_MS = 24 * 60 * 60_000;

const simulatedFaultSchema = z.object({
  path: z.string(),
  method: z.string().optional(),
  times: z.number().int().min(0).optional(),
  delay: z.number().min(0).optional(),
  status: z.number().int().min(200).max(599).optional(),
  body: z.unknown().optional(),
  loseAnswer: z.boolean().optional(),
});

/**
 * Creates routes that let tests in another process cause faults, move the clock and read sign-in
 * codes. Requests from other machines get a 404.
 */
export function createFaultInjectionRoutes(context: BackendContext): Route[] {
  const createLocalRoute = (...[method, path, handle]: Parameters<typeof createPublicRoute>) =>
    createPublicRoute(method, path, (request) => {
      if (!request.isLocal) throw notFound();
      return handle(request);
    });
  return [
    createLocalRoute('POST', '/testing/faults', ({ body }) =>
      context.faults.add(body(simulatedFaultSchema)),
    ),
    createLocalRoute('DELETE', '/testing/faults', () => context.faults.clear()),
    createLocalRoute('POST', '/testing/clock', ({ body }) => {
      context.clock.ahead += body(z.object({ days: z.number() })).days * DAY_MS;
    }),
    createLocalRoute('GET', '/testing/sign-in-code', ({ fields }) => ({
      code: context.newestCodes.get(fields(z.object({ address: z.string() })).address),
    })),
  ];
}
