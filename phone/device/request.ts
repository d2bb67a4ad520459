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

/** The phone's network: cookies are kept, as the system does. */
export function request({ method, url, headers, body }: Ask) {
  let ending: http.ClientRequest | undefined;
  const reply = new Promise<Reply>((resolve, reject) => {
    // A kept connection may end just as the next request takes it.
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
    // Node leaves it out where a method seldom has a body, and the body would be lost.
    if (body) sent.setHeader('content-length', body.length);
    sent.end(body);
  });
  return { reply, cancel: () => void ending?.destroy(new Error('canceled')) };
}

/** What the system answers without a network, at once. */
export const refuseRequest = (): ReturnType<Request> => ({
  reply: Promise.reject(new Error('Unable to resolve host')),
  cancel: () => undefined,
});

export type Request = typeof request;
