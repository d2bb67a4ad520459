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

/** Answers how long scripts had run when the last words that were waited for came on the screen. */
export async function watchScriptsUntilPaint({ read, session }: WatchedScripts) {
  let untilPaint = NaN;
  session.on('Debugger.paused', () => {
    void read().then((time) => {
      untilPaint = time;
      return session.send('Debugger.resume');
    });
  });
  await session.send('Debugger.enable');
  return () => untilPaint;
}
