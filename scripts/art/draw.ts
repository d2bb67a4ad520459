/*
 * Paints the app's drawings in a headless Chromium and saves them under the assets folder. One
 * page is reused, so pictures are painted strictly one after another: each sets the viewport and
 * replaces the content before its screenshot. The result is saved as PNG, converted to WebP or,
 * for chat bubbles, cut into nine slices.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { findOrInstallChromium as findChromium } from '../findOrInstallChromium';
import { bubbles, cutBubble } from './bubbles';
import type { Picture } from './picture';
import { pictures } from './pictures';
import { readPixels, type Pixels } from './png/pixels';
import { writePng } from './png/writePng';

const PIXELS_PER_POINT = 3;

async function photograph(
  page: Page,
  { width, height, content }: Picture,
  density = PIXELS_PER_POINT,
): Promise<Buffer> {
  // The viewport is in pixels while the viewBox stays in points, so the drawing scales up as
  // vectors. A picture of 390 × 844 becomes 1170 × 2532.
  const size = {
    width: Math.round(width * density),
    height: Math.round(height * density),
  };
  await page.setViewportSize(size);
  await page.setContent(
    `<style>body{margin:0}body>svg{display:block}</style>
    <svg width="${size.width}" height="${size.height}" viewBox="0 0 ${width} ${height}" fill="none">${content}</svg>`,
  );
  // Keeps the areas that the drawing leaves empty transparent instead of white.
  return page.screenshot({ omitBackground: true });
}

const paint = async (page: Page, picture: Picture, density?: number): Promise<Pixels> =>
  readPixels(await photograph(page, picture, density));

/** Paints an image as WebP. WebP files of wide gradients are ten times smaller than PNG files. */
async function paintWebp(page: Page, picture: Picture): Promise<Buffer> {
  const png = (await photograph(page, picture)).toString('base64');
  // Runs inside the page, where the canvas can encode WebP. The image must be decoded first,
  // because its size is 0 until it has loaded.
  const webp = await page.evaluate(async (source) => {
    const image = new Image();
    image.src = source;
    await image.decode();
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: image.width, height: image.height });
    canvas.getContext('2d')!.drawImage(image, 0, 0);
    return canvas.toDataURL('image/webp', 0.96);
  }, `data:image/png;base64,${png}`);
  return Buffer.from(webp.split(',')[1]!, 'base64');
}

function save(file: string, content: Buffer): number {
  const path = join(__dirname, '..', '..', 'assets', file);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, content);
  return content.length;
}

/**
 * Generates the app's images: `npx tsx scripts/art/draw.ts [part of a path]`. With an argument,
 * generates only the images whose paths contain the argument.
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
    for (const density of picture.densities ?? []) {
      const file = density === 1 ? picture.file : picture.file.replace('.', `@${density}x.`);
      bytes += save(file, writePng(await paint(page, picture, density)));
    }
    // The files for each density are already saved, so the default version is skipped.
    if (picture.densities) continue;
    const content = picture.file.endsWith('.webp')
      ? await paintWebp(page, picture)
      : writePng(await paint(page, picture), picture.isSmooth);
    bytes += save(picture.file, content);
  }
  for (const bubble of bubbles.filter(isWanted)) {
    // At three pixels per point, both sides divide evenly by three: a bubble of 60 × 63 points
    // gives slices of 60 × 63 pixels.
    const slices = cutBubble(await paint(page, bubble));
    slices.forEach((slice, at) => {
      bytes += save(`${bubble.file}/slice-${at + 1}.png`, writePng(slice));
    });
  }
  await browser.close();
  console.log(`${Math.round(bytes / 1024)} KB`);
}

void main();
