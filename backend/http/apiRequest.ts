import type { IncomingMessage, ServerResponse } from 'node:http';
import type { ZodType } from 'zod';
import { isLoopbackHost } from './crossOrigin';
import { ApiError, badRequest } from './errors';
import type { ApiRequest } from './route';
import { parseLocale } from './texts';

const LOOPBACK_ADDRESS_PATTERN = /^(::ffff:)?127\.|^::1$/;

/**
 * Returns the origin at which the client reaches this server, such as "http://192.168.1.5:8080".
 */
export const getOrigin = ({ headers }: IncomingMessage): string =>
  `http://${headers.host ?? 'localhost'}`;

/**
 * Reads the whole body. If the body exceeds the limit, reads and drops the rest, so that the client
 * receives the error.
 */
export function readBody(request: IncomingMessage, limit: number): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const chunks: Buffer[] = [];
    let size = 0;
    request.on('data', (chunk: Buffer) => {
      size += chunk.length;
      if (size <= limit) return void chunks.push(chunk);
      chunks.length = 0;
      reject(new ApiError(413, 'TooLarge', { toast: 'tooLarge' }));
    });
    request.on('end', () => resolve(Buffer.concat(chunks)));
    request.on('error', reject);
  });
}

export function toApiRequest(
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
  params: Record<string, string>,
  raw: Buffer,
): ApiRequest {
  return {
    params,
    query: url.searchParams,
    headers: request.headers,
    locale: parseLocale(request.headers['x-locale']?.toString()),
    origin: getOrigin(request),
    // Also check the `Host` header. Otherwise, a web page could point its own domain to this machine
    // and send requests from the user's browser (DNS rebinding).
    isLocal:
      LOOPBACK_ADDRESS_PATTERN.test(request.socket.remoteAddress ?? '') &&
      isLoopbackHost(request.headers.host),
    rawBody: raw,
    body: (shape) => validate(shape, parseJson(raw)),
    fields: (shape) => validate(shape, Object.fromEntries(url.searchParams)),
    setHeader: (name, value) => void response.setHeader(name, value),
  };
}

function parseJson(raw: Buffer): unknown {
  if (raw.length === 0) return {};
  try {
    return JSON.parse(raw.toString('utf8'));
  } catch {
    throw badRequest('InvalidJson');
  }
}

function validate<T>(shape: ZodType<T>, value: unknown): T {
  const result = shape.safeParse(value);
  if (result.success) return result.data;
  const issue = result.error.issues[0];
  throw badRequest(`Invalid ${issue?.path.join('.') || 'body'}: ${issue?.code}`);
}
