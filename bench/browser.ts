import { type BrowserContext, chromium as playwright } from 'playwright-core';
import { findOrInstallChromium } from '../scripts/findOrInstallChromium';
import { LONG_CHAT_ROLE_NAME } from './app/names';
import { installPaintWatcher } from './paint';

/**
 * Opens a browser with the size of a phone. If `profile` is empty, the browser starts without
 * stored data and saves nothing. A page counts as open as soon as it shows `openingText`.
 */
export async function openBrowser(
  profile: string,
  openingText = LONG_CHAT_ROLE_NAME,
): Promise<BrowserContext> {
  const browser = await playwright.launchPersistentContext(profile, {
    executablePath: findOrInstallChromium(),
    viewport: { width: 390, height: 844 },
  });
  // The compiler inserts calls to `__name` into functions, and some of these functions run in a
  // page. So define `__name` in each page.
  await browser.addInitScript('globalThis.__name = (named) => named;');
  await browser.addInitScript(installPaintWatcher, openingText);
  return browser;
}
