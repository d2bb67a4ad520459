import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Page } from 'playwright-core';
import { PROJECT_ROOT } from '../../scripts/runCommand';
import type { CharacterWidthsByFont } from './widthsByFont';

/** Quicksand replaces two fonts whose licences do not allow distribution with the app. */
const FONT_FILES = {
  Quicksand: 'Quicksand-Bold.ttf',
  JingNanBoBo: 'Quicksand-Bold.ttf',
  ChillReunion: 'Quicksand-Bold.ttf',
  SpaceMono: 'SpaceMono-Regular.ttf',
};

const fontFaceRules = Object.entries(FONT_FILES).map(([name, file]) => {
  const source = pathToFileURL(path.join(PROJECT_ROOT, 'assets/fonts', file));
  return `@font-face{font-family:${name};font-weight:100 900;src:url("${source}")}`;
});

/** The start of the HTML of each page that is rendered for a screenshot. */
export const SCREENSHOT_HTML_HEAD = `<!doctype html><meta charset="utf-8"><style>
  @font-face{font-family:Letters;src:local("Liberation Sans")}
  @font-face{font-family:Letters;font-weight:600 900;src:local("Liberation Sans Bold")}
  ${fontFaceRules.join('')}
  body{margin:0;width:390px;height:844px;position:relative;overflow:hidden;background:#fff;font-family:Letters,sans-serif}
  [data-view]{position:absolute;box-sizing:border-box}
</style>`;

/**
 * Measures the width of each character in the browser that takes the screenshots. The simulated
 * phone uses these widths to break lines in the same places as the browser.
 */
export async function measureCharacterWidths(
  page: Page,
  folder: string,
): Promise<CharacterWidthsByFont> {
  const file = path.join(folder, 'letters.htm');
  fs.writeFileSync(file, SCREENSHOT_HTML_HEAD);
  await page.goto(String(pathToFileURL(file)));
  return page.evaluate(async (families) => {
    const canvas = document.createElement('canvas').getContext('2d')!;
    const codes = Array.from({ length: 0x22f }, (_, at) => at + 0x20).concat(
      Array.from({ length: 0x6f }, (_, at) => at + 0x2000),
    );
    const widths: CharacterWidthsByFont = {};
    const allFonts = [
      ['regular', '400 1000px Letters'],
      ['bold', '700 1000px Letters'],
      ...families.map((family) => [family, `1000px ${family}`]),
    ] as [string, string][];
    for (const [name, font] of allFonts) {
      await document.fonts.load(font);
      canvas.font = font;
      const characters = codes.map((code) => String.fromCharCode(code));
      widths[name] = Object.fromEntries(
        characters.map((character) => [character, canvas.measureText(character).width / 1000]),
      );
    }
    return widths;
  }, Object.keys(FONT_FILES));
}
