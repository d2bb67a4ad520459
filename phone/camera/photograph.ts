import { spawn } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Page } from 'playwright-core';
import { World } from '../../e2e/support/world';
import { buildPhone, PHONES } from '../../scripts/buildPhone';
import { buildWeb } from '../../scripts/buildWeb';
import { root } from '../../scripts/run';
import { findRole, routes, toFileName, withRole } from '../routes';
import { HEAD, measureLetters } from './measureLetters';
import type { Walk } from './take';

/** Photographs the same screens in a browser, with another account. */
async function browse(world: World, wanted: string[], album: string): Promise<void> {
  const phone = await world.phone();
  const { page } = phone;
  await page.emulateMedia({ colorScheme: process.env.DARK ? 'dark' : 'light' });
  await phone.signIn('camera-browser@example.com');
  await page.getByRole('button', { name: /Noa/ }).first().waitFor();
  const id = await page.evaluate(findRole, 'Noa');
  for (const route of wanted) {
    await page.goto(`${world.url}/${withRole(route, id)}`);
    await page.waitForTimeout(2000);
    await page.screenshot({ path: path.join(album, `${toFileName(route)}.browser.png`) });
  }
}

/** Combines the photographs of phone and browser, four screens to a sheet. */
async function layOut(page: Page, wanted: string[], album: string): Promise<void> {
  await page.setViewportSize({ width: 1640, height: 460 });
  for (let start = 0; start < wanted.length; start += 4) {
    const pairs = wanted.slice(start, start + 4).map((route) => {
      const pictures = ['', '.browser'].map(
        (kind) => `<img width="200" src="${toFileName(route)}${kind}.png">`,
      );
      return `<figure><figcaption>${route || 'index'}</figcaption>${pictures.join(' ')}</figure>`;
    });
    const file = path.join(album, `sheet-${String(start / 4 + 1).padStart(2, '0')}`);
    fs.writeFileSync(
      `${file}.html`,
      `<style>body{margin:0;display:flex;background:#888;font:14px sans-serif}figure{margin:2px}</style>${pairs.join('')}`,
    );
    await page.goto(String(pathToFileURL(`${file}.html`)));
    await page.screenshot({ path: `${file}.png` });
  }
}

/**
 * Photographs every screen as a phone lays it out, beside the browser's: `tsx
 * phone/camera/photograph.ts android|ios [parts of routes]`. `DARK=1` uses the dark theme. `FLAT=1`
 * removes the phone's system bars, so that its photographs match those of the browser exactly.
 * `LETTERS=1.353` enlarges the phone's texts by this factor.
 */
async function main(): Promise<void> {
  const [platform = 'android', ...routeFilters] = process.argv.slice(2);
  const phone = PHONES.find((supported) => supported === platform);
  if (!phone) throw new Error('Usage: photograph.ts android|ios [parts of routes]');
  const wanted = routes.filter(
    (route) => routeFilters.length === 0 || routeFilters.some((word) => route.includes(word)),
  );
  const album = path.join(root, '.cache/album', phone);
  fs.rmSync(album, { recursive: true, force: true });
  fs.mkdirSync(album, { recursive: true });
  await buildWeb();
  const bundle = process.env.PHONE_BUNDLE ?? (await buildPhone(phone));
  const world = await World.open({}, ['--allow-file-access-from-files']);
  try {
    const { page } = await world.phone();
    const walk: Walk = {
      platform: phone,
      bundle,
      folder: path.join(album, 'phone'),
      backendUrl: world.url,
      routes: wanted,
      letters: await measureLetters(page, album),
      album,
    };
    const file = path.join(album, 'walk.json');
    fs.writeFileSync(file, JSON.stringify(walk));
    const tsx = path.join(root, 'node_modules/.bin/tsx');
    const taking = spawn(tsx, [path.join(__dirname, 'take.ts'), file], { stdio: 'inherit' });
    const taken = new Promise((done) => taking.on('close', done));
    await Promise.all([taken, browse(world, wanted, album)]);
    for (const name of wanted.map(toFileName)) {
      const drawn = path.join(album, `${name}.html`);
      if (!fs.existsSync(drawn)) continue;
      fs.writeFileSync(drawn, HEAD + fs.readFileSync(drawn, 'utf8'));
      await page.goto(String(pathToFileURL(drawn)), { waitUntil: 'load' }).catch(() => undefined);
      await page.screenshot({ path: path.join(album, `${name}.png`) });
    }
    await layOut(page, wanted, album);
    console.log(`The photographs are in ${path.relative(root, album)}`);
  } finally {
    await world.close();
  }
}

main().catch((error: Error) => {
  console.error(error.stack);
  process.exit(1);
});
