import type { IncomingMessage, ServerResponse } from 'node:http';

const LOOPBACK_HOSTS = new Set(['localhost', '127.0.0.1', '[::1]']);

/** Whether the host is this machine itself, such as "localhost". */
export const isLoopbackHost = (host = ''): boolean => LOOPBACK_HOSTS.has(host.replace(/:\d+$/, ''));

/**
 * Whether the request comes from a web page of another machine. Clients that are not web pages send
 * no origin.
 */
export const isFromOtherMachine = ({ headers }: IncomingMessage): boolean =>
  headers.origin !== undefined && !isSameMachine(headers.origin, headers.host);

/**
 * Lets web pages on the same machine send requests to this server from another port. The pages of
 * the development server need this.
 */
export function setCorsHeaders(request: IncomingMessage, response: ServerResponse): void {
  const { origin } = request.headers;
  if (!origin || isFromOtherMachine(request)) return;
  response.setHeader('access-control-allow-origin', origin);
  response.appendHeader('vary', 'origin');
  response.setHeader(
    'access-control-expose-headers',
    'x-zarp-access-token, x-zarp-refresh-token, x-server-time',
  );
  if (request.method !== 'OPTIONS') return;
  response.setHeader('access-control-allow-methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader(
    'access-control-allow-headers',
    request.headers['access-control-request-headers'] ?? '',
  );
  response.setHeader('access-control-max-age', '600');
}

function isSameMachine(origin: string, host = ''): boolean {
  if (!URL.canParse(origin)) return false;
  const { hostname } = new URL(origin);
  return LOOPBACK_HOSTS.has(hostname) || hostname === host.replace(/:\d+$/, '');
}
