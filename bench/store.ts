import type { Page } from 'playwright-core';
import { createRelativeMeasurement, type Measurement } from './measurements';

/** Measures the message store, compared with the same SQL sent directly to the database driver. */
export async function measureMessageStore(page: Page): Promise<Measurement[]> {
  const { reads, writes } = await page.evaluate(() => window.bench.measureStore());
  return [
    ...Object.entries(reads).map(([name, samples]) =>
      createRelativeMeasurement(name, samples, 1.3),
    ),
    ...Object.entries(writes).map(([name, samples]) =>
      createRelativeMeasurement(name, samples, 1.5),
    ),
  ];
}
