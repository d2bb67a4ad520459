import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { chromium as findChromium } from '../chromium';
import { bubbles, cutBubble } from './bubbles';
import type { Picture } from './picture';
import { pictures } from './pictures';
import { readPixels, type Pixels } from './png/pixels';
import { writePng } from './png/writePng';

const PIXELS_A_POINT = 3;

async function paint(page: Page, { width, height, content }: Picture): Promise<Pixels> {
  const size = {
    width: Math.round(width * PIXELS_A_POINT),
    height: Math.round(height * PIXELS_A_POINT),
  };
  await page.setViewportSize(size);
  await page.setContent(
    `<style>body{margin:0}body>svg{display:block}</style>
    <svg width="${size.width}" height="${size.height}" viewBox="0 0 ${width} ${height}" fill="none">${content}</svg>`,
  );
  return readPixels(await page.screenshot({ omitBackground: true }));
}

function save(file: string, pixels: Pixels, isSmooth?: boolean): number {
  const path = join(__dirname, '..', '..', 'assets', file);
  const png = writePng(pixels, isSmooth);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, png);
  return png.length;
}

/**
 * Draws the app's pictures anew: `npx tsx scripts/art/draw.ts`. With a part of a path behind it,
 * only those whose path has it.
 */
async function main(): Promise<void> {
  const isWanted = ({ file }: Picture) => file.includes(process.argv[2] ?? '');
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--no-sandbox'],
  });
  const page = await browser.newPage();
  let bytes = 0;
  for (const picture of pictures.filter(isWanted)) {
    bytes += save(picture.file, await paint(page, picture), picture.isSmooth);
  }
  for (const bubble of bubbles.filter(isWanted)) {
    const slices = cutBubble(await paint(page, bubble));
    slices.forEach((slice, at) => {
      bytes += save(`${bubble.file}/slice-${at + 1}.png`, slice);
    });
  }
  await browser.close();
  console.log(`${Math.round(bytes / 1024)} KB`);
}

void main();
