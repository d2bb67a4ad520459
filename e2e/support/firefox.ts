import fs from 'node:fs';
import path from 'node:path';
import type { Browser } from 'playwright-core';
// Use an old version of the library, because later versions do not support the Firefox that Linux
// distributions provide.
import { firefox } from 'playwright-core-firefox';

export const firefoxPath = (process.env.PATH ?? '')
  .split(path.delimiter)
  .flatMap((folder) => ['firefox-esr', 'firefox'].map((name) => path.join(folder, name)))
  .find((file) => fs.existsSync(file));

export const launchFirefox = (): Promise<Browser> =>
  firefox.launch({
    executablePath: firefoxPath,
    channel: 'moz-firefox',
  }) as Promise<unknown> as Promise<Browser>;
