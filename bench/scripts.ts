import type { CDPSession, Page } from 'playwright-core';

export interface ScriptTimer {
  /**
   * Returns the total running time of the page's scripts in milliseconds, independent of the load
   * on the machine.
   */
  read: () => Promise<number>;
  session: CDPSession;
}

export async function createScriptTimer(page: Page): Promise<ScriptTimer> {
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

/**
 * When the page shows the expected text, records the total running time of the page's scripts in
 * milliseconds. Returns a function that reads the recorded time.
 */
export async function createPaintScriptTimer({ read, session }: ScriptTimer) {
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
