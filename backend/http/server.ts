import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { setTimeout as delay } from 'node:timers/promises';
import { findUserByAccessToken } from '../auth/sessions';
import type { BackendContext } from '../context';
import { readBody, toApiRequest } from './apiRequest';
import { setCorsHeaders } from './crossOrigin';
import { ApiError, notFound } from './errors';
import { buildFileResponse } from './range';
import { FileResponse } from './route';
import type { Route } from './route';
import { createRouter } from './router';
import { serveWebApp } from './staticFiles';
import { parseLocale, translateText } from './texts';

interface ServerOptions {
  context: BackendContext;
  routes: Route[];
  webDir?: string;
}

/**
 * Paths that do not belong to the web app. If there is no route for such a path, the server returns
 * an error instead of the web app's page.
 */
const API_PATH_PATTERN =
  /^\/(v\d+|api|qiniu|storage|testing|app_auth_tokens\.[a-z]+|privacy|terms|role|payment-agreement-[a-z-]+|sticker-artists|feedback-next|en\/share)(\/|$)/;

const DEFAULT_MAX_BODY_BYTES = 1024 * 1024;

export function createRequestHandler({ context, routes, webDir }: ServerOptions): RequestListener {
  const findRoute = createRouter(routes);
  const webApp = webDir ? serveWebApp(webDir) : undefined;

  async function handleApiRequest(request: IncomingMessage, response: ServerResponse, url: URL) {
    const method = request.method ?? 'GET';
    const fault = url.pathname.startsWith('/testing/')
      ? undefined
      : context.faults.take(method, url.pathname);
    if (fault?.delay) await delay(fault.delay);
    if (fault?.status) return sendJson(response, fault.status, fault.body ?? {});

    const match = findRoute(method, url.pathname);
    if (!match) throw notFound();
    const token = request.headers['x-zarp-access-token'];
    const userId = typeof token === 'string' ? findUserByAccessToken(context, token) : undefined;
    if (match.route.access === 'user' && !userId) {
      throw new ApiError(401, 'Unauthorized', { toast: 'sessionEnded' });
    }

    const raw = await readBody(request, match.route.limit ?? DEFAULT_MAX_BODY_BYTES);
    const reply = await match.route.handle({
      ...toApiRequest(request, response, url, match.params, raw),
      userId: userId ?? '',
    });
    if (fault?.loseAnswer) return simulateLostResponse(response);
    if (reply instanceof FileResponse) {
      const { status, content, headers } = buildFileResponse(reply.content, request.headers.range);
      return sendResponse(response, status, content, { ...reply.headers, ...headers });
    }
    sendJson(response, 200, reply ?? {});
  }

  return async (request, response) => {
    setCorsHeaders(request, response);
    // The app needs the server's time, because phones' clocks differ. The standard `Date` header is
    // only accurate to the second.
    response.setHeader('x-server-time', context.now());
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    try {
      const url = new URL(request.url ?? '/', 'http://localhost');
      if (!API_PATH_PATTERN.test(url.pathname) && webApp)
        await webApp(request, response, url.pathname);
      else await handleApiRequest(request, response, url);
    } catch (error) {
      if (response.headersSent) return void response.destroy();
      sendError(request, response, error);
    }
  };

  function sendError(request: IncomingMessage, response: ServerResponse, error: unknown) {
    const apiError = error instanceof URIError ? new ApiError(400, 'BadRequest') : error;
    if (!(apiError instanceof ApiError)) {
      const path = request.url?.split('?')[0];
      context.log(`${request.method} ${path} failed: ${error instanceof Error ? error.stack : ''}`);
    }
    const { status, message, details } =
      apiError instanceof ApiError ? apiError : new ApiError(500, 'InternalError');
    const locale = parseLocale(request.headers['x-locale']?.toString());
    sendJson(response, status, {
      message,
      ...details,
      // Without `toast`, the app would show the technical `message` to the user.
      toast: translateText(locale, details.toast ?? 'serverFailed'),
    });
  }
}

/**
 * Closes the connection after sending the headers and one byte of the body. If browsers received
 * nothing at all, they would repeat the request automatically.
 */
function simulateLostResponse(response: ServerResponse) {
  response.writeHead(200, { 'content-length': 1000 });
  response.write(' ', () => response.destroy());
}

function sendJson(response: ServerResponse, status: number, body: unknown) {
  sendResponse(response, status, Buffer.from(JSON.stringify(body)), {
    'content-type': 'application/json; charset=utf-8',
    'cache-control': 'no-store',
  });
}

function sendResponse(
  response: ServerResponse,
  status: number,
  content: Buffer,
  headers: Record<string, string>,
) {
  response.writeHead(status, { 'content-length': content.length, ...headers }).end(content);
}
