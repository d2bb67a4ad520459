import type { CDPSession, Page } from 'playwright-core';

export interface WatchedScripts {
  /** For how many milliseconds the page's scripts have run so far, whatever else the machine does. */
  read: () => Promise<number>;
  session: CDPSession;
}

export async function watchScripts(page: Page): Promise<WatchedScripts> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  return {
    session,
    async read() {
      const { metrics } = await session.send('Performance.getMetrics');
      return 1000 * (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? NaN);
    },
  };
}
