import { Buffer } from 'node:buffer';
import http from 'node:http';

export interface HttpResponse {
  status: number;
  headers: [string, string][];
  body: Buffer;
}

export interface HttpRequest {
  method: string;
  url: string;
  headers: [string, string][];
  body?: Buffer;
}

const cookies = new Map<string, string>();

/** Sends an HTTP request. Keeps cookies, as the phone's system does. */
export function request({ method, url, headers, body }: HttpRequest) {
  let activeRequest: http.ClientRequest | undefined;
  const reply = new Promise<HttpResponse>((resolve, reject) => {
    // Use a new connection each time. The server may close a reused connection just as the request
    // is sent.
    const clientRequest = http.request(url, { method, agent: false }, (answer) => {
      const parts: Buffer[] = [];
      answer.on('data', (part: Buffer) => parts.push(part));
      answer.on('error', reject);
      answer.on('end', () => {
        for (const cookie of answer.headers['set-cookie'] ?? []) {
          const [pair = ''] = cookie.split(';');
          cookies.set(pair.slice(0, pair.indexOf('=')), pair);
        }
        const received = Object.entries(answer.headers).map(([name, value]): [string, string] => [
          name,
          String(value),
        ]);
        resolve({ status: answer.statusCode ?? 0, headers: received, body: Buffer.concat(parts) });
      });
    });
    activeRequest = clientRequest;
    clientRequest.on('error', reject);
    for (const [name, value] of headers) clientRequest.setHeader(name, value);
    if (cookies.size > 0) clientRequest.setHeader('cookie', [...cookies.values()].join('; '));
    // Set the length, because Node does not send it for some methods, and the server would then
    // ignore the body.
    if (body) clientRequest.setHeader('content-length', body.length);
    clientRequest.end(body);
  });
  return { reply, cancel: () => void activeRequest?.destroy(new Error('canceled')) };
}

export const createOfflineFailure = (): ReturnType<SendRequest> => ({
  reply: Promise.reject(new Error('Unable to resolve host')),
  cancel: () => undefined,
});

export type SendRequest = typeof request;
