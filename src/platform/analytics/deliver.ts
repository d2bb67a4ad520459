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

const toBase64 = (text: string): string =>
  btoa(
    encodeURIComponent(text).replace(/%([0-9A-F]{2})/g, (_, hex: string) =>
      String.fromCharCode(parseInt(hex, 16)),
    ),
  );

/** Answers whether the service has the records; those that it refuses count as delivered. */
export async function deliver(
  url: string,
  records: AnalyticsRecord[],
  isClosing: boolean,
): Promise<boolean> {
  try {
    const reply = await fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
      body: `data_list=${encodeURIComponent(toBase64(JSON.stringify(records)))}`,
      // The browser would cancel it with the page.
      keepalive: isClosing,
    });
    return reply.status < 500;
  } catch {
    return false;
  }
}
