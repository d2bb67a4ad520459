import fs from 'node:fs';
import path from 'node:path';
import { PROJECT_ROOT } from '../runCommand';
import { findMissingAndUnusedTranslations } from './findMissingAndUnusedTranslations';
import {
  checkDictionaries,
  DICTIONARY_LANGUAGES,
  type Dictionaries,
  type Dictionary,
} from './checkDictionaries';
import { dictionaryCheckExemptions } from './dictionaryCheckExemptions';
import { createFirstPageTexts, STARTUP_TEXTS_PATH } from './firstPageTexts';

const sourceDir = path.join(PROJECT_ROOT, 'src');

const readDictionaries = (folder: string): Dictionaries =>
  Object.fromEntries(
    DICTIONARY_LANGUAGES.map((language) => {
      const file = path.join(sourceDir, 'locales', folder, `${language}.json`);
      return [language, JSON.parse(fs.readFileSync(file, 'utf8')) as Dictionary];
    }),
  ) as Dictionaries;

/**
 * Compares the dictionaries with each other and with the code. `--unused` also reports unused
 * texts. `--write KEY...` updates `firstPage.json`, and adds the texts with the given keys to this
 * file.
 */
function main([option, ...addedKeys]: string[]): void {
  const own = readDictionaries('');
  const community = readDictionaries('community');
  const joined = DICTIONARY_LANGUAGES.map((language) => ({
    ...community[language],
    ...own[language],
  }));
  const keys = new Set(joined.flatMap((table) => Object.keys(table)));
  const { missing, unused } = findMissingAndUnusedTranslations(sourceDir, keys);

  const firstPage = createFirstPageTexts(joined, addedKeys);
  if (option === '--write') fs.writeFileSync(STARTUP_TEXTS_PATH, firstPage);
  const isFirstPageOld = fs.readFileSync(STARTUP_TEXTS_PATH, 'utf8') !== firstPage;

  const faults = [
    ...missing,
    ...checkDictionaries(own, dictionaryCheckExemptions),
    ...checkDictionaries(community, dictionaryCheckExemptions, 'community/'),
    ...Object.keys(community.en)
      .filter((key) => Object.hasOwn(own.en, key))
      .map((key) => `community/en.json: ${JSON.stringify(key)} is also in en.json`),
    ...(isFirstPageOld ? ['firstPage.json is out of date: run "npm run texts"'] : []),
    ...(option === '--unused' ? unused.map((key) => `${JSON.stringify(key)} is not used`) : []),
  ];
  faults.forEach((fault) => console.error(fault));
  console.log(`${keys.size} texts, ${faults.length} errors, ${unused.length} unused texts`);
  if (faults.length > 0) process.exitCode = 1;
}

main(process.argv.slice(2));
