import type { Page } from 'playwright-core';
import {
  createRelativeMeasurement,
  type Measurement,
  FRAME_MS,
  computeMedian,
} from './measurements';

/** Measures the app's work for a role's reply: building the request and parsing the response. */
export async function measureReplies(page: Page, url: string): Promise<Measurement[]> {
  // Load the page again, because it reads the stored roles only when it loads.
  await page.goto(`${url}/reference.html?store`);
  await page.waitForFunction(() => window.bench);
  const { request, reading } = await page.evaluate(() => window.bench.measureReplyPipeline());
  return [
    {
      name: 'reply request, chat of 10,000 messages',
      value: computeMedian(request.times),
      unit: 'ms',
      limit: FRAME_MS,
    },
    {
      name: 'messages read for the request',
      value: request.rows,
      unit: 'rows',
      limit: request.usedRows,
    },
    createRelativeMeasurement('parsing 100 replies of 20 KB each', reading, 3),
  ];
}
