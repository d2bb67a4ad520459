import { Buffer } from 'node:buffer';
import http from 'node:http';

export interface Reply {
  status: number;
  headers: [string, string][];
  body: Buffer;
}

export interface Ask {
  method: string;
  url: string;
  headers: [string, string][];
  body?: Buffer;
}

const cookies = new Map<string, string>();

/** Sends an HTTP request. Keeps cookies, as the phone's system does. */
export function request({ method, url, headers, body }: Ask) {
  let ending: http.ClientRequest | undefined;
  const reply = new Promise<Reply>((resolve, reject) => {
    // Use a new connection each time. The server may close a reused one just as the request is
    // sent.
    const sent = http.request(url, { method, agent: false }, (answer) => {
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
    ending = sent;
    sent.on('error', reject);
    for (const [name, value] of headers) sent.setHeader(name, value);
    if (cookies.size > 0) sent.setHeader('cookie', [...cookies.values()].join('; '));
    // For some methods Node sends no length by default, and the server would ignore the body.
    if (body) sent.setHeader('content-length', body.length);
    sent.end(body);
  });
  return { reply, cancel: () => void ending?.destroy(new Error('canceled')) };
}

/** The system's immediate error when the phone is offline. */
export const refuseRequest = (): ReturnType<Request> => ({
  reply: Promise.reject(new Error('Unable to resolve host')),
  cancel: () => undefined,
});

export type Request = typeof request;
