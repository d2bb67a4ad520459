import { createRequire } from 'node:module';
import { Worker } from 'node:worker_threads';

type EmitEvent = (event: string, payload: unknown) => void;

/**
 * Code for a worker thread. The library `ws` cannot run in the app's thread, because the simulated
 * phone removes Node's globals there.
 */
const WORKER_CODE = `
const { parentPort, workerData } = require('node:worker_threads');
const WebSocket = require(workerData);
const sockets = new Map();
parentPort.on('message', ({ call, id, args }) => {
  if (call !== 'connect') return sockets.get(id)?.[call](...args);
  const [url, protocols, headers] = args;
  const socket = new WebSocket(url, protocols ?? [], { headers });
  const tell = (event, payload = {}) => parentPort.postMessage([event, { id, ...payload }]);
  sockets.set(id, socket);
  socket.on('open', () => tell('websocketOpen', { protocol: socket.protocol }));
  socket.on('error', ({ message }) => tell('websocketFailed', { message }));
  socket.on('close', (code, reason) => tell('websocketClosed', { code, reason: String(reason) }));
  socket.on('message', (data, isBinary) =>
    tell('websocketMessage', isBinary
      ? { type: 'binary', data: data.toString('base64') }
      : { type: 'text', data: String(data) }));
});`;

/** Replaces the native module for web sockets. The sockets themselves run in a worker thread. */
export function simulateWebSockets(emit: EmitEvent, resolveUrl: (url: string) => string) {
  const worker = new Worker(WORKER_CODE, {
    eval: true,
    workerData: createRequire(__filename).resolve('ws'),
  });
  worker.on('message', ([event, payload]: [string, unknown]) => emit(event, payload));
  worker.unref();
  const callWorker = (id: number, call: string, ...args: unknown[]) =>
    worker.postMessage({ call, id, args });
  return {
    connect: (
      url: string,
      protocols: string[] | null,
      { headers = {} }: { headers?: object },
      id: number,
    ) => callWorker(id, 'connect', resolveUrl(url), protocols, headers),
    send: (text: string, id: number) => callWorker(id, 'send', text),
    sendBinary: (base64: string, id: number) =>
      callWorker(
        id,
        'send',
        Uint8Array.from(decode(base64), (letter) => letter.charCodeAt(0)),
      ),
    ping: (id: number) => callWorker(id, 'ping'),
    close: (code: number, reason: string, id: number) => callWorker(id, 'close', code, reason),
  };
}

const { atob: decode } = globalThis;
