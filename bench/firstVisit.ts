import type { Page } from 'playwright-core';
import { LONG_CHAT_ROLE_NAME } from './app/names';
import { openBrowser } from './browser';
import {
  createRelativeMeasurement,
  type ComparedDurations,
  type Measurement,
} from './measurements';
import { measureOpeningTime } from './paint';

const MEASUREMENT_COUNT = 5;

/** A weak mobile connection: latency in milliseconds, throughput in bytes per second. */
const SLOW_CONNECTION = {
  offline: false,
  latency: 150,
  downloadThroughput: 1_600_000 / 8,
  uploadThroughput: 750_000 / 8,
};

/** Returns how long the page takes to open in a browser without cached files. */
async function measureUncachedOpening(url: string, expectedText: string): Promise<number> {
  const browser = await openBrowser('', expectedText);
  try {
    const page = browser.pages()[0] ?? (await browser.newPage());
    const line = await browser.newCDPSession(page);
    await line.send('Network.enable');
    await line.send('Network.emulateNetworkConditions', SLOW_CONNECTION);
    return await measureOpeningTime(page, url);
  } finally {
    await browser.close();
  }
}

/** Measures how long a new user waits for the sign-in page. */
export async function measureFirstVisit(_: Page, url: string): Promise<Measurement[]> {
  const samples: ComparedDurations = { app: [], reference: [] };
  for (let round = 0; round < MEASUREMENT_COUNT; round += 1) {
    samples.reference.push(
      await measureUncachedOpening(`${url}/reference.html`, LONG_CHAT_ROLE_NAME),
    );
    samples.app.push(await measureUncachedOpening(url, 'Get a code'));
  }
  return [createRelativeMeasurement('first visit with a slow connection', samples, 1.7)];
}
