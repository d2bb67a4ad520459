import { type BrowserContext, chromium as playwright } from 'playwright-core';
import { chromium } from '../scripts/chromium';
import { FIRST_ROLE } from './app/names';
import { watchPaints } from './paint';

/**
 * A browser that keeps what pages store, on a screen of a phone's size. Without a folder for it, it
 * begins with nothing and leaves nothing. The words are those that a page is opened for.
 */
export async function openBrowser(
  profile: string,
  firstWords = FIRST_ROLE,
): Promise<BrowserContext> {
  const browser = await playwright.launchPersistentContext(profile, {
    executablePath: chromium(),
    viewport: { width: 390, height: 844 },
  });
  // Functions that go from here into a page call this helper of the compiler.
  await browser.addInitScript('globalThis.__name = (named) => named;');
  await browser.addInitScript(watchPaints, firstWords);
  return browser;
}
