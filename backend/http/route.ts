import type { IncomingHttpHeaders } from 'node:http';
import type { ZodType } from 'zod';
import type { Locale } from './texts';

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** One request as the areas of the API see it. */
export interface ApiRequest {
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  locale: Locale;
  /** Where the caller reaches this server. */
  origin: string;
  /** The caller runs on this machine. */
  isLocal: boolean;
  raw: Buffer;
  /** The body, or a refusal when it does not have the given shape. */
  body<T>(shape: ZodType<T>): T;
  /** The query's fields, read in the same way. */
  fields<T>(shape: ZodType<T>): T;
  setHeader(name: string, value: string): void;
}

export interface UserRequest extends ApiRequest {
  userId: string;
}

export interface Route {
  method: Method;
  /** Segments that begin with ":" become parameters. */
  path: string;
  /** The most bytes that the body may have. */
  limit?: number;
  access: 'anyone' | 'user';
  handle: (request: UserRequest) => unknown;
}

/** A path that needs no sign-in. */
export function openRoute(
  method: Method,
  path: string,
  handle: (request: ApiRequest) => unknown,
  options: Pick<Route, 'limit'> = {},
): Route {
  return { method, path, handle, access: 'anyone', ...options };
}

/** A path for signed-in users; the handler learns who asks. */
export function userRoute(
  method: Method,
  path: string,
  handle: (request: UserRequest) => unknown,
  options: Pick<Route, 'limit'> = {},
): Route {
  return { method, path, handle, access: 'user', ...options };
}

/** An answer that is not JSON. */
export class FileReply {
  constructor(
    readonly content: Buffer,
    readonly headers: Record<string, string>,
  ) {}
}
