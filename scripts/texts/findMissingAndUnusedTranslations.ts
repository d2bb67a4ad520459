import fs from 'node:fs';
import path from 'node:path';
import {
  intentionallyUntranslatedTexts,
  PROMPT_FILE_PATTERN,
  UNTRANSLATED_FILE_PATTERN,
} from './dictionaryCheckExemptions';
import { findTextsInSourceCode } from './findTextsInSourceCode';

const CODE_FILE_PATTERN = /(?<!\.test|\/testing)\.tsx?$/;

interface CodeCheckResult {
  /** Texts without a dictionary entry, with their location. */
  missing: string[];
  /** Dictionary entries that no code uses. */
  unused: string[];
}

export function findMissingAndUnusedTranslations(
  folder: string,
  keys: ReadonlySet<string>,
): CodeCheckResult {
  const missing: string[] = [];
  const literals = new Set<string>();
  const patterns: RegExp[] = [];
  const files = (fs.readdirSync(folder, { recursive: true }) as string[])
    .map((file) => file.replaceAll(path.sep, '/'))
    .filter((file) => CODE_FILE_PATTERN.test(file))
    .sort();
  for (const file of files) {
    const source = fs.readFileSync(path.join(folder, file), 'utf8');
    const found = findTextsInSourceCode(file, source, {
      translatedOnly: PROMPT_FILE_PATTERN.test(file),
    });
    found.literals.forEach((text) => literals.add(text));
    patterns.push(...found.patterns);
    if (UNTRANSLATED_FILE_PATTERN.test(file)) continue;
    for (const { text, line } of found.texts) {
      if (keys.has(text) || intentionallyUntranslatedTexts.has(text)) continue;
      missing.push(`${file}:${line} ${JSON.stringify(text)} has no dictionary entry`);
    }
  }
  const isUsed = (key: string) =>
    literals.has(key) ||
    // Ignore the plural suffixes that i18next adds to the keys.
    literals.has(key.replace(/_(one|other)$/, '')) ||
    patterns.some((name) => name.test(key));
  return { missing, unused: [...keys].filter((key) => !isUsed(key)) };
}
