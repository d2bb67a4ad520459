import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { pictures } from './pictures';

/** Draws the pictures that come with the backend: `npx tsx backend/seed/art/draw.ts`. */
async function main(): Promise<void> {
  const folder = join(__dirname, '..', 'pictures');
  mkdirSync(folder, { recursive: true });
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM_PATH ?? '/usr/bin/chromium',
    args: ['--no-sandbox'],
  });
  const page = await browser.newPage();
  for (const { name, width, height, content } of pictures) {
    await page.setViewportSize({ width, height });
    await page.setContent(`<style>body{margin:0}svg{display:block}</style>${content}`);
    const isPhoto = name.endsWith('.jpg');
    const image = await page.screenshot(
      isPhoto ? { type: 'jpeg', quality: 86 } : { type: 'png', omitBackground: true },
    );
    writeFileSync(join(folder, name), image);
  }
  await browser.close();
}

void main();
