import { type BrowserContext, chromium as playwright } from 'playwright-core';
import { findOrInstallChromium } from '../scripts/findOrInstallChromium';
import { FIRST_ROLE } from './app/names';
import { watchPaints } from './paint';

/**
 * Opens a browser with the size of a phone. An empty `profile` starts without stored data and keeps
 * none. `firstWords` is the text whose first appearance in a page is measured.
 */
export async function openBrowser(
  profile: string,
  firstWords = FIRST_ROLE,
): Promise<BrowserContext> {
  const browser = await playwright.launchPersistentContext(profile, {
    executablePath: findOrInstallChromium(),
    viewport: { width: 390, height: 844 },
  });
  // The compiler inserts calls of this helper into functions that are passed to a page.
  await browser.addInitScript('globalThis.__name = (named) => named;');
  await browser.addInitScript(watchPaints, firstWords);
  return browser;
}
