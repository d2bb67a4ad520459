import type { ErrorTextKey } from './texts';

/** An error that the client can handle. `toast` is the message for the user. */
export class ApiError extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly details: { code?: number; toast?: ErrorTextKey; extra?: Record<string, unknown> } = {},
  ) {
    super(message);
  }
}

export const badRequest = (message = 'BadRequest') => new ApiError(400, message);
export const notFound = (message = 'NotFound') => new ApiError(404, message);
