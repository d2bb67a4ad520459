import { spawn } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Page } from 'playwright-core';
import { TestBackendAndBrowser } from '../../e2e/support/world';
import { buildPhoneBundle, PHONE_PLATFORMS } from '../../scripts/buildPhoneBundle';
import { buildWebApp } from '../../scripts/buildWeb';
import { PROJECT_ROOT } from '../../scripts/runCommand';
import { addRoleIdToRoute, findRoleIdByName, screenRoutes, toFileName } from '../screenRoutes';
import { measureCharacterWidths, SCREENSHOT_HTML_HEAD } from './measureCharacterWidths';
import type { SaveScreensAsHtmlOptions } from './saveScreensAsHtml';

/**
 * Takes screenshots of the chosen screens in a browser, for comparison with the simulated phone.
 * The browser and the phone use different accounts.
 */
async function takeBrowserScreenshots(
  world: TestBackendAndBrowser,
  chosenRoutes: string[],
  outputFolder: string,
): Promise<void> {
  const phone = await world.phone();
  const { page } = phone;
  await page.emulateMedia({ colorScheme: process.env.DARK ? 'dark' : 'light' });
  await phone.signIn('camera-browser@example.com');
  await page.getByRole('button', { name: /Noa/ }).first().waitFor();
  const id = await page.evaluate(findRoleIdByName, 'Noa');
  for (const route of chosenRoutes) {
    await page.goto(`${world.url}/${addRoleIdToRoute(route, id)}`);
    await page.waitForTimeout(2000);
    await page.screenshot({ path: path.join(outputFolder, `${toFileName(route)}.browser.png`) });
  }
}

/**
 * Combines the screenshots into sheets of up to four screens. Each screen appears twice: from the
 * simulated phone and from the browser.
 */
async function combineScreenshotsForComparison(
  page: Page,
  chosenRoutes: string[],
  outputFolder: string,
): Promise<void> {
  await page.setViewportSize({ width: 1640, height: 460 });
  for (let start = 0; start < chosenRoutes.length; start += 4) {
    const pairs = chosenRoutes.slice(start, start + 4).map((route) => {
      const pictures = ['', '.browser'].map(
        (kind) => `<img width="200" src="${toFileName(route)}${kind}.png">`,
      );
      return `<figure><figcaption>${route || 'index'}</figcaption>${pictures.join(' ')}</figure>`;
    });
    const file = path.join(outputFolder, `sheet-${String(start / 4 + 1).padStart(2, '0')}`);
    fs.writeFileSync(
      `${file}.html`,
      `<style>body{margin:0;display:flex;background:#888;font:14px sans-serif}figure{margin:2px}</style>${pairs.join('')}`,
    );
    await page.goto(String(pathToFileURL(`${file}.html`)));
    await page.screenshot({ path: `${file}.png` });
  }
}

/**
 * Takes screenshots of screens on the simulated phone and in a browser, to compare them.
 *
 * Usage: `tsx phone/camera/photograph.ts android|ios [parts of routes]`, with these optional
 * environment variables:
 * - `DARK=1` uses the dark theme.
 * - `FLAT=1` removes the phone's system bars.
 * - `LETTERS=1.353` enlarges the phone's texts by this factor.
 */
async function main(): Promise<void> {
  const [platform = 'android', ...routeFilters] = process.argv.slice(2);
  const phone = PHONE_PLATFORMS.find((supported) => supported === platform);
  if (!phone) throw new Error('Usage: photograph.ts android|ios [parts of routes]');
  const chosenRoutes = screenRoutes.filter(
    (route) => routeFilters.length === 0 || routeFilters.some((filter) => route.includes(filter)),
  );
  const outputFolder = path.join(PROJECT_ROOT, '.cache/album', phone);
  fs.rmSync(outputFolder, { recursive: true, force: true });
  fs.mkdirSync(outputFolder, { recursive: true });
  await buildWebApp();
  const bundle = process.env.PHONE_BUNDLE ?? (await buildPhoneBundle(phone));
  const world = await TestBackendAndBrowser.open({}, ['--allow-file-access-from-files']);
  try {
    const { page } = await world.phone();
    const input: SaveScreensAsHtmlOptions = {
      platform: phone,
      bundle,
      folder: path.join(outputFolder, 'phone'),
      backendUrl: world.url,
      routes: chosenRoutes,
      characterWidths: await measureCharacterWidths(page, outputFolder),
      outputFolder,
    };
    const file = path.join(outputFolder, 'walk.json');
    fs.writeFileSync(file, JSON.stringify(input));
    const tsx = path.join(PROJECT_ROOT, 'node_modules/.bin/tsx');
    const child = spawn(tsx, [require.resolve('./saveScreensAsHtml'), file], { stdio: 'inherit' });
    const exit = new Promise((done) => child.on('close', done));
    await Promise.all([exit, takeBrowserScreenshots(world, chosenRoutes, outputFolder)]);
    for (const name of chosenRoutes.map(toFileName)) {
      const htmlFile = path.join(outputFolder, `${name}.html`);
      if (!fs.existsSync(htmlFile)) continue;
      fs.writeFileSync(htmlFile, SCREENSHOT_HTML_HEAD + fs.readFileSync(htmlFile, 'utf8'));
      await page
        .goto(String(pathToFileURL(htmlFile)), { waitUntil: 'load' })
        .catch(() => undefined);
      await page.screenshot({ path: path.join(outputFolder, `${name}.png`) });
    }
    await combineScreenshotsForComparison(page, chosenRoutes, outputFolder);
    console.log(`The photographs are in ${path.relative(PROJECT_ROOT, outputFolder)}`);
  } finally {
    await world.close();
  }
}

main().catch((error: Error) => {
  console.error(error.stack);
  process.exit(1);
});
