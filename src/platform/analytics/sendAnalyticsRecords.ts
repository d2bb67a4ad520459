/** If the service does not respond within this time, the records are sent again later. */
const RESPONSE_TIMEOUT_MS = 60_000;

/** An event in the format of the analytics service. */
export interface AnalyticsRecord {
  type: 'track' | 'track_signup';
  event: string;
  time: number;
  distinct_id: string;
  anonymous_id: string;
  login_id?: string;
  original_id?: string;
  lib: Record<string, string>;
  properties: Record<string, unknown>;
}

/**
 * Encodes a string as UTF-8 and then as Base64. `btoa` alone fails for characters outside Latin-1,
 * such as Chinese characters.
 */
function toBase64(text: string): string {
  const utf8 = encodeURIComponent(text).replace(/%([0-9A-F]{2})/g, (_, hex: string) =>
    String.fromCharCode(parseInt(hex, 16)),
  );
  return btoa(utf8);
}

/**
 * Whether the service may accept the same records later: after a server error, a timeout (408) or
 * too many requests (429).
 */
const canRetry = (status: number): boolean => status >= 500 || status === 408 || status === 429;

/**
 * Sends records, and resolves to whether the caller can delete them. The caller can also delete
 * records that the service has rejected for good. Never rejects.
 */
export async function sendAnalyticsRecords(
  url: string,
  records: AnalyticsRecord[],
  { isClosing }: { isClosing: boolean },
): Promise<boolean> {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), RESPONSE_TIMEOUT_MS);
  try {
    const response = await fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
      body: `data_list=${encodeURIComponent(toBase64(JSON.stringify(records)))}`,
      // Let the browser complete the request even if the user closes the page.
      keepalive: isClosing,
      signal: controller.signal,
    });
    return !canRetry(response.status);
  } catch {
    return false;
  } finally {
    clearTimeout(timer);
  }
}
