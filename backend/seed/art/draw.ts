import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright-core';
import { seedImages } from './seedImages';

/**
 * Draws the images that come with the backend: `npx tsx backend/seed/art/draw.ts [beginning of a
 * name]`. With an argument, draws only images whose names begin with it.
 */
async function drawImages(): Promise<void> {
  const folder = join(__dirname, '..', 'pictures');
  const wanted = seedImages.filter(({ name }) => name.startsWith(process.argv[2] ?? ''));
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM_PATH ?? '/usr/bin/chromium',
    args: ['--no-sandbox'],
  });
  const page = await browser.newPage();
  for (const { name, width, height, content } of wanted) {
    await page.setViewportSize({ width, height });
    await page.setContent(`<style>body{margin:0}svg{display:block}</style>${content}`);
    const isPhoto = name.endsWith('.jpg');
    const image = await page.screenshot(
      isPhoto ? { type: 'jpeg', quality: 86 } : { type: 'png', omitBackground: true },
    );
    const file = join(folder, name);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, image);
  }
  await browser.close();
}

void drawImages();
