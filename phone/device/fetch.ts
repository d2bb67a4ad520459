import { Buffer } from 'node:buffer';
import type { SendRequest } from './request';
import { SimulatedExpoSharedObject } from './sharedObjects';

/** Simulates the native code of `expo/fetch`. */
export function simulateFetch(request: SendRequest) {
  class NativeResponse extends SimulatedExpoSharedObject {
    status = 0;
    statusText = '';
    url = '';
    redirected = false;
    _rawHeaders: [string, string][] = [];
    received = Buffer.alloc(0);
    async arrayBuffer() {
      return new Uint8Array(this.received).buffer;
    }
    async text() {
      return this.received.toString();
    }
    async startStreaming() {
      return new Uint8Array(this.received);
    }
    cancelStreaming(): void {}
  }
  class NativeRequest extends SimulatedExpoSharedObject {
    private end?: () => void;
    constructor(private readonly response: NativeResponse) {
      super();
    }
    async start(
      url: string,
      init: { method?: string; headers?: [string, string][] },
      body: Uint8Array | null,
    ) {
      const { reply, cancel } = request({
        method: init.method ?? 'GET',
        url,
        headers: init.headers ?? [],
        body: body ? Buffer.from(body) : undefined,
      });
      this.end = cancel;
      const { status, headers, body: received } = await reply;
      Object.assign(this.response, { status, url, _rawHeaders: headers, received });
      return this.response;
    }
    cancel(): void {
      this.end?.();
    }
  }
  return { NativeRequest, NativeResponse };
}
