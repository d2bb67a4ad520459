import type { Page } from 'playwright-core';
import { createRelativeFigure, type Figure } from './figures';

/** Compares the message store with the same SQL sent directly to the driver. */
export async function measureStore(page: Page): Promise<Figure[]> {
  const { reads, writes } = await page.evaluate(() => window.bench.measureStore());
  return [
    ...Object.entries(reads).map(([name, samples]) => createRelativeFigure(name, samples, 1.3)),
    ...Object.entries(writes).map(([name, samples]) => createRelativeFigure(name, samples, 1.5)),
  ];
}
