import { Buffer } from 'node:buffer';
import type { NativeValue } from './NativeValue';
import { setTimeout } from './node';
import type { EmitEvent, Platform } from './reactNative';
import type { SendRequest } from './request';
import { simulateWebSockets } from './sockets';

interface FormDataPart {
  headers: Record<string, string> | [string, string][];
  string?: string;
  uri?: string;
}

interface NetworkOptions {
  platform: Platform;
  emit: EmitEvent;
  readFile: (uri: string) => Buffer;
  request: SendRequest;
  /** Replaces the placeholder for the backend's address in a URL with the real address. */
  resolveUrl: (url: string) => string;
}

/**
 * Simulated timeout of requests without a response, in milliseconds. On a phone, the timeout is a
 * minute.
 */
const REQUEST_TIMEOUT_MS = 300;

const noop = () => undefined;
const noopEmitterMethods = { addListener: noop, removeListeners: noop };

/** Simulates React Native's native modules for requests, web sockets and blobs. */
export function simulateNetwork({ platform, emit, readFile, request, resolveUrl }: NetworkOptions) {
  const blobs = new Map<string, Buffer>();
  const pendingRequests = new Map<number, () => void>();
  let lastRequest = 0;
  let unansweredUrls: string[] | undefined;

  /**
   * Ends a request with a timeout error. On iPhones, the event also contains a flag that marks the
   * error as a timeout.
   */
  const failWithTimeout = (id: number) => {
    const end = platform === 'ios' ? ['The request timed out.', true] : ['timeout'];
    if (pendingRequests.delete(id)) emit('didCompleteNetworkResponse', [id, ...end]);
  };

  function toBody(data: NativeValue, headers: [string, string][]): Buffer | undefined {
    if (typeof data?.string === 'string') return Buffer.from(data.string);
    if (data?.base64) return Buffer.from(data.base64, 'base64');
    if (data?.uri) return readFile(data.uri);
    if (data?.blob) return blobs.get(data.blob.blobId);
    if (!data?.formData) return undefined;
    const border = 'phone-form-border';
    const parts = (data.formData as FormDataPart[]).flatMap((part) => {
      const list = Array.isArray(part.headers) ? part.headers : Object.entries(part.headers);
      const head = list.map(([name, value]) => `${name}: ${value}\r\n`).join('');
      const content = part.uri ? readFile(part.uri) : Buffer.from(part.string ?? '');
      return [Buffer.from(`--${border}\r\n${head}\r\n`), content, Buffer.from('\r\n')];
    });
    const rest = headers.filter(([name]) => name.toLowerCase() !== 'content-type');
    headers.splice(0, headers.length, ...rest, [
      'content-type',
      `multipart/form-data; boundary=${border}`,
    ]);
    return Buffer.concat([...parts, Buffer.from(`--${border}--\r\n`)]);
  }

  async function sendRequest(
    id: number,
    method: string,
    url: string,
    given: object,
    data: unknown,
    type: string,
  ) {
    const headers = (Array.isArray(given) ? [...given] : Object.entries(given)) as [
      string,
      string,
    ][];
    pendingRequests.set(id, noop);
    if (unansweredUrls) {
      unansweredUrls.push(url);
      setTimeout(failWithTimeout, REQUEST_TIMEOUT_MS, id);
      return;
    }
    try {
      const { reply, cancel } = request({ method, url, headers, body: toBody(data, headers) });
      pendingRequests.set(id, cancel);
      const { status, headers: received, body } = await reply;
      emit('didReceiveNetworkResponse', [id, status, Object.fromEntries(received), url]);
      if (type === 'blob') {
        const blobId = `blob-${id}`;
        blobs.set(blobId, body);
        emit('didReceiveNetworkData', [id, { blobId, offset: 0, size: body.length }]);
      } else {
        emit('didReceiveNetworkData', [id, body.toString(type === 'base64' ? 'base64' : 'utf8')]);
      }
      emit('didCompleteNetworkResponse', [id, null, false]);
    } catch (error) {
      if (pendingRequests.has(id)) emit('didCompleteNetworkResponse', [id, String(error), false]);
    } finally {
      pendingRequests.delete(id);
    }
  }

  const modules = {
    Networking: {
      ...noopEmitterMethods,
      sendRequest: (...args: NativeValue[]) => {
        if (platform === 'android') {
          const [method, url, id, headers, data, type] = args;
          void sendRequest(id, method, url, headers, data, type);
          return;
        }
        const [query, answer] = args;
        const id = ++lastRequest;
        answer(id);
        void sendRequest(
          id,
          query.method,
          query.url,
          query.headers,
          query.data,
          query.responseType,
        );
      },
      abortRequest: (id: number) => {
        const cancel = pendingRequests.get(id);
        pendingRequests.delete(id);
        cancel?.();
      },
      clearCookies: (answer: (done: boolean) => void) => answer(true),
    },
    BlobModule: {
      getConstants: () => ({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'phone' }),
      addNetworkingHandler: noop,
      addWebSocketHandler: noop,
      removeWebSocketHandler: noop,
      createFromParts: (parts: { type: string; data: NativeValue }[], id: string) =>
        void blobs.set(
          id,
          Buffer.concat(
            parts.map(({ type, data }) =>
              type === 'string' ? Buffer.from(data) : (blobs.get(data.blobId) ?? Buffer.alloc(0)),
            ),
          ),
        ),
      release: (id: string) => void blobs.delete(id),
    },
    FileReaderModule: {
      readAsText: async ({ blobId }: { blobId: string }) => blobs.get(blobId)?.toString() ?? '',
      readAsDataURL: async ({ blobId, type }: { blobId: string; type: string }) =>
        `data:${type};base64,${blobs.get(blobId)?.toString('base64')}`,
    },
    WebSocketModule: { ...noopEmitterMethods, ...simulateWebSockets(emit, resolveUrl) },
  };
  return {
    modules,
    /**
     * Stops responding to requests. Returns a list that collects the URLs of all further requests.
     */
    stopResponses: () => (unansweredUrls = [] as string[]),
    areResponsesStopped: () => !!unansweredUrls,
  };
}
