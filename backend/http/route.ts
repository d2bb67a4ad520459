import type { IncomingHttpHeaders } from 'node:http';
import type { ZodType } from 'zod';
import type { Locale } from './texts';

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface ApiRequest {
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  locale: Locale;
  /** The origin at which the client reaches this server. */
  origin: string;
  /** Whether the client runs on this machine. */
  isLocal: boolean;
  rawBody: Buffer;
  /** Returns the parsed body. Throws a 400 error if the body does not match the schema. */
  body<T>(shape: ZodType<T>): T;
  /**
   * Returns the parsed parameters of the query. Throws a 400 error if the parameters do not match
   * the schema.
   */
  fields<T>(shape: ZodType<T>): T;
  setHeader(name: string, value: string): void;
}

export interface UserRequest extends ApiRequest {
  userId: string;
}

export interface Route {
  method: HttpMethod;
  /** Segments that begin with ":" are parameters. */
  path: string;
  /** Maximum size of the body in bytes. */
  limit?: number;
  access: 'anyone' | 'user';
  handle: (request: UserRequest) => unknown;
}

/** Creates a route that works without signing in. */
export function createPublicRoute(
  method: HttpMethod,
  path: string,
  handle: (request: ApiRequest) => unknown,
  options: Pick<Route, 'limit'> = {},
): Route {
  return { method, path, handle, access: 'anyone', ...options };
}

/** Creates a route for signed-in users. The handler gets their id. */
export function createAuthenticatedRoute(
  method: HttpMethod,
  path: string,
  handle: (request: UserRequest) => unknown,
  options: Pick<Route, 'limit'> = {},
): Route {
  return { method, path, handle, access: 'user', ...options };
}

/** A response that is not JSON. */
export class FileResponse {
  constructor(
    readonly content: Buffer,
    readonly headers: Record<string, string>,
  ) {}
}
