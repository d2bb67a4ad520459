import { Buffer } from 'node:buffer';
import { request } from './device/request';
import type { SimulatedUser } from './SimulatedUser';

/**
 * Sends a request straight to the backend, without the app. Sends a POST request if there is a
 * body, and a GET request if not.
 */
export async function requestBackend<T>(
  { backendUrl }: SimulatedUser,
  path: string,
  body?: object,
): Promise<T> {
  const { reply } = request({
    method: body ? 'POST' : 'GET',
    url: backendUrl + path,
    headers: [['content-type', 'application/json']],
    body: body && Buffer.from(JSON.stringify(body)),
  });
  const { status, body: responseBody } = await reply;
  if (status >= 300) throw new Error(`The backend responds with status ${status} to ${path}`);
  return JSON.parse(responseBody.toString() || 'null') as T;
}
