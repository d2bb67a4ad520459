import fs from 'node:fs';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { PROJECT_ROOT } from './runCommand';
import { readStartupTextKeys } from './texts/firstPageTexts';

/**
 * Max compressed size of the files that load before the first page appears. A new screen adds only
 * about 20 bytes, unless the first page imports a feature's `index.ts` or a route does not use
 * `createLazyScreen`.
 */
const MAX_FIRST_PAGE_SIZE_KB = 475;

/**
 * Max compressed size of the script that loads when the sign-in page opens. A large increase means
 * that a file imports a feature's `index.ts`, which loads the whole feature.
 */
const MAX_SIGN_IN_PAGE_SCRIPT_SIZE_KB = 215;

/** Returns the translation keys that appear as string literals in a built script. */
function findTranslationKeys(script: string): string[] {
  const code = script.replace(/\\u([0-9a-f]{4})/gi, (_, digits: string) =>
    String.fromCharCode(parseInt(digits, 16)),
  );
  const file = path.join(PROJECT_ROOT, 'src', 'locales', 'en.json');
  const texts = Object.keys(JSON.parse(fs.readFileSync(file, 'utf8')) as object);
  return texts.filter((text) => [`'`, `"`, '`'].some((mark) => code.includes(mark + text + mark)));
}

/**
 * Checks that the first page and the sign-in page are small enough to load quickly, and that
 * `firstPage.json` contains all texts of the first page. Returns an error message for each problem.
 */
export function findStartPageLoadingProblems(webAppBuildDir: string): string[] {
  const page = fs.readFileSync(path.join(webAppBuildDir, 'index.html'), 'utf8');
  const read = (address: string) => fs.readFileSync(path.join(webAppBuildDir, address));
  const scripts = Array.from(page.matchAll(/<script[^>]* src="([^"]+)"/g), ([, src]) => src!);
  const styles = Array.from(page.matchAll(/<link rel="stylesheet" href="([^"]+)"/g), ([, a]) => a!);

  const files = [Buffer.from(page), ...[...scripts, ...styles].map(read)];
  const size = files.reduce((sum, file) => sum + gzipSync(file).length / 1000, 0);
  const firstPageKeys = readStartupTextKeys();
  const scriptFolder = '_expo/static/js/web';
  const signIn = fs
    .readdirSync(path.join(webAppBuildDir, scriptFolder))
    .find((name) => /^sign-in-/.test(name));
  const signInSize = signIn ? gzipSync(read(`${scriptFolder}/${signIn}`)).length / 1000 : NaN;
  const missing = scripts
    .flatMap((script) => findTranslationKeys(read(script).toString()))
    .filter((text) => !firstPageKeys.includes(text));

  return [
    ...(size > MAX_FIRST_PAGE_SIZE_KB
      ? [`The first load has ${size.toFixed()} kB. The limit is ${MAX_FIRST_PAGE_SIZE_KB} kB.`]
      : []),
    ...(signInSize <= MAX_SIGN_IN_PAGE_SCRIPT_SIZE_KB
      ? []
      : [
          `The files for the sign-in have ${signInSize.toFixed()} kB. The limit is ${MAX_SIGN_IN_PAGE_SCRIPT_SIZE_KB} kB.`,
        ]),
    ...(scripts.length !== 1
      ? [
          `index.html loads ${scripts.length} scripts instead of one, so src/shell/later/inSteps.js no longer groups the modules correctly.`,
        ]
      : []),
    ...(missing.length > 0
      ? [
          `Some texts of the first page are missing in firstPage.json. Run: npm run texts -- ${missing.map((text) => `'${text}'`).join(' ')}`,
        ]
      : []),
  ];
}
