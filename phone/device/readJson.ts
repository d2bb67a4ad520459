import { request } from './request';

/** Asks the backend directly, beside the app. */
export async function readJson<T>(url: string): Promise<T> {
  const { body } = await request({ method: 'GET', url, headers: [] }).reply;
  return JSON.parse(body.toString()) as T;
}
