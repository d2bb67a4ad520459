import type { Page } from 'playwright-core';
import { compare, type Figure, FRAME, median } from './figures';

/** The replies of roles, without the model that writes them. */
export async function measureEngine(page: Page, url: string): Promise<Figure[]> {
  // The page reads the seeded roles as it starts.
  await page.goto(`${url}/floor.html?store`);
  await page.waitForFunction(() => window.bench);
  const { request, reading } = await page.evaluate(() => window.bench.measureEngine());
  return [
    {
      name: 'request for a chat of 10,000 messages',
      value: median(request.times),
      unit: 'ms',
      limit: FRAME,
    },
    { name: 'messages read for it', value: request.rows, unit: 'rows', limit: request.usedRows },
    compare('reading 100 replies of 20 KB each', reading, 3),
  ];
}
