import type { TextKey } from './texts';

/** A refusal that the client can act on; `toast` is what its user reads. */
export class ApiError extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly details: { code?: number; toast?: TextKey; extra?: Record<string, unknown> } = {},
  ) {
    super(message);
  }
}

export const badRequest = (message = 'BadRequest') => new ApiError(400, message);
export const notFound = (message = 'NotFound') => new ApiError(404, message);
