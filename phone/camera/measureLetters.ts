import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Page } from 'playwright-core';
import { root } from '../../scripts/run';
import type { Letters } from './letters';

/** The app's own fonts, by the names that the app uses. */
const FONTS = {
  Quicksand: 'Quicksand-Bold.ttf',
  JingNanBoBo: 'Quicksand-Bold.ttf',
  ChillReunion: 'Quicksand-Bold.ttf',
  SpaceMono: 'SpaceMono-Regular.ttf',
};

const fonts = Object.entries(FONTS).map(([name, file]) => {
  const source = pathToFileURL(path.join(root, 'assets/fonts', file));
  return `@font-face{font-family:${name};font-weight:100 900;src:url("${source}")}`;
});

/** The beginning of each photographed page. */
export const HEAD = `<!doctype html><meta charset="utf-8"><style>
  @font-face{font-family:Letters;src:local("Liberation Sans")}
  @font-face{font-family:Letters;font-weight:600 900;src:local("Liberation Sans Bold")}
  ${fonts.join('')}
  body{margin:0;width:390px;height:844px;position:relative;overflow:hidden;background:#fff;font-family:Letters,sans-serif}
  [data-view]{position:absolute;box-sizing:border-box}
</style>`;

/**
 * Measures the width of each character in the browser, so that the phone's layout breaks lines in
 * the same places as the photographs.
 */
export async function measureLetters(page: Page, folder: string): Promise<Letters> {
  const file = path.join(folder, 'letters.htm');
  fs.writeFileSync(file, HEAD);
  await page.goto(String(pathToFileURL(file)));
  return page.evaluate(async (families) => {
    const pen = document.createElement('canvas').getContext('2d')!;
    const codes = Array.from({ length: 0x22f }, (_, at) => at + 0x20).concat(
      Array.from({ length: 0x6f }, (_, at) => at + 0x2000),
    );
    const found: Letters = {};
    const all = [
      ['regular', '400 1000px Letters'],
      ['bold', '700 1000px Letters'],
      ...families.map((family) => [family, `1000px ${family}`]),
    ] as [string, string][];
    for (const [name, font] of all) {
      await document.fonts.load(font);
      pen.font = font;
      const letters = codes.map((code) => String.fromCharCode(code));
      found[name] = Object.fromEntries(
        letters.map((letter) => [letter, pen.measureText(letter).width / 1000]),
      );
    }
    return found;
  }, Object.keys(FONTS));
}
