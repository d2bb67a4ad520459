import fs from 'node:fs';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { root } from './run';
import { readFirstPageKeys } from './texts/firstPage';

/**
 * Compressed kilobytes. The first page needs about 470, and a new screen adds some twenty bytes. It
 * grows by leaps when the first page imports a room's door, or when a screen is loaded in another
 * way than by `later` and `screen`.
 */
const LIMIT = 473;

/**
 * The same for what a new user waits for beside it. It needs about 185, and grows by leaps when a
 * file of the sign-in imports a room's door.
 */
const SIGN_IN_LIMIT = 210;

/** The texts of the dictionaries that stand between quotes in a built script. */
function findTexts(script: string): string[] {
  const code = script.replace(/\\u([0-9a-f]{4})/gi, (_, digits: string) =>
    String.fromCharCode(parseInt(digits, 16)),
  );
  const file = path.join(root, 'src', 'locales', 'en.json');
  const texts = Object.keys(JSON.parse(fs.readFileSync(file, 'utf8')) as object);
  return texts.filter((text) => [`'`, `"`, '`'].some((mark) => code.includes(mark + text + mark)));
}

/** What is wrong with that which a browser loads before it shows the first page of a build. */
export function checkFirstLoad(webDir: string): string[] {
  const page = fs.readFileSync(path.join(webDir, 'index.html'), 'utf8');
  const read = (address: string) => fs.readFileSync(path.join(webDir, address));
  const scripts = Array.from(page.matchAll(/<script[^>]* src="([^"]+)"/g), ([, src]) => src!);
  const styles = Array.from(page.matchAll(/<link rel="stylesheet" href="([^"]+)"/g), ([, a]) => a!);

  const files = [Buffer.from(page), ...[...scripts, ...styles].map(read)];
  const size = files.reduce((sum, file) => sum + gzipSync(file).length / 1000, 0);
  const known = readFirstPageKeys();
  const pieces = '_expo/static/js/web';
  const signIn = fs.readdirSync(path.join(webDir, pieces)).find((name) => /^sign-in-/.test(name));
  const signInSize = signIn ? gzipSync(read(`${pieces}/${signIn}`)).length / 1000 : NaN;
  const missing = scripts
    .flatMap((script) => findTexts(read(script).toString()))
    .filter((text) => !known.includes(text));

  return [
    ...(size > LIMIT ? [`The first load has ${size.toFixed()} kB; the limit is ${LIMIT}.`] : []),
    ...(signInSize <= SIGN_IN_LIMIT
      ? []
      : [`The sign-in has ${signInSize.toFixed()} kB of its own; the limit is ${SIGN_IN_LIMIT}.`]),
    ...(scripts.length !== 1
      ? [
          `index.html loads ${scripts.length} scripts instead of one, so src/shell/later/inSteps.js no longer keeps together what belongs together.`,
        ]
      : []),
    ...(missing.length > 0
      ? [
          `The first page has texts that a browser does not know yet when it shows them. Run: npm run texts -- ${missing.map((text) => `'${text}'`).join(' ')}`,
        ]
      : []),
  ];
}
