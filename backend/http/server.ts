import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { setTimeout as delay } from 'node:timers/promises';
import { authenticate } from '../auth/sessions';
import type { Context } from '../context';
import { readBody, toApiRequest } from './apiRequest';
import { allowOrigin } from './crossOrigin';
import { ApiError, notFound } from './errors';
import { cutRange } from './range';
import { FileReply } from './route';
import type { Route } from './route';
import { createRouter } from './router';
import { serveWebApp } from './staticFiles';
import { textIn, toLocale } from './texts';

interface Parts {
  context: Context;
  routes: Route[];
  webDir?: string;
}

/** Paths that never return the web app's page, even if no route exists. */
const apiPath =
  /^\/(v\d+|api|qiniu|storage|testing|app_auth_tokens\.[a-z]+|privacy|terms|role|payment-agreement-[a-z-]+|sticker-artists|feedback-next|en\/share)(\/|$)/;

const defaultLimit = 1024 * 1024;

export function createRequestHandler({ context, routes, webDir }: Parts): RequestListener {
  const findRoute = createRouter(routes);
  const webApp = webDir ? serveWebApp(webDir) : undefined;

  async function answerApi(request: IncomingMessage, response: ServerResponse, url: URL) {
    const method = request.method ?? 'GET';
    const fault = url.pathname.startsWith('/testing/')
      ? undefined
      : context.faults.take(method, url.pathname);
    if (fault?.delay) await delay(fault.delay);
    if (fault?.status) return sendJson(response, fault.status, fault.body ?? {});

    const match = findRoute(method, url.pathname);
    if (!match) throw notFound();
    const token = request.headers['x-zarp-access-token'];
    const userId = typeof token === 'string' ? authenticate(context, token) : undefined;
    if (match.route.access === 'user' && !userId) {
      throw new ApiError(401, 'Unauthorized', { toast: 'sessionEnded' });
    }

    const raw = await readBody(request, match.route.limit ?? defaultLimit);
    const reply = await match.route.handle({
      ...toApiRequest(request, response, url, match.params, raw),
      userId: userId ?? '',
    });
    if (fault?.loseAnswer) return loseAnswer(response);
    if (reply instanceof FileReply) {
      const { status, content, headers } = cutRange(reply.content, request.headers.range);
      return send(response, status, content, { ...reply.headers, ...headers });
    }
    sendJson(response, 200, reply ?? {});
  }

  return async (request, response) => {
    allowOrigin(request, response);
    // The app needs the server's time, because phones' clocks differ. The standard `Date` header
    // only has seconds.
    response.setHeader('x-server-time', context.now());
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    try {
      const url = new URL(request.url ?? '/', 'http://localhost');
      if (!apiPath.test(url.pathname) && webApp) await webApp(request, response, url.pathname);
      else await answerApi(request, response, url);
    } catch (error) {
      if (response.headersSent) return void response.destroy();
      sendFailure(request, response, error);
    }
  };

  function sendFailure(request: IncomingMessage, response: ServerResponse, error: unknown) {
    const known = error instanceof URIError ? new ApiError(400, 'BadRequest') : error;
    if (!(known instanceof ApiError)) {
      const path = request.url?.split('?')[0];
      context.log(`${request.method} ${path} failed: ${error instanceof Error ? error.stack : ''}`);
    }
    const { status, message, details } =
      known instanceof ApiError ? known : new ApiError(500, 'InternalError');
    const locale = toLocale(request.headers['x-locale']?.toString());
    sendJson(response, status, {
      message,
      ...details,
      // Without a text, the app would show the name of the error.
      toast: textIn(locale, details.toast ?? 'serverFailed'),
    });
  }
}

/**
 * Closes the connection after the headers. If browsers receive nothing at all, they repeat the
 * request by themselves.
 */
function loseAnswer(response: ServerResponse) {
  response.writeHead(200, { 'content-length': 1000 });
  response.write(' ', () => response.destroy());
}

function sendJson(response: ServerResponse, status: number, body: unknown) {
  send(response, status, Buffer.from(JSON.stringify(body)), {
    'content-type': 'application/json; charset=utf-8',
    'cache-control': 'no-store',
  });
}

function send(
  response: ServerResponse,
  status: number,
  content: Buffer,
  headers: Record<string, string>,
) {
  response.writeHead(status, { 'content-length': content.length, ...headers }).end(content);
}
