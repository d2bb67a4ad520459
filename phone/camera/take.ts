import fs from 'node:fs';
import path from 'node:path';
import { BACKEND } from '../../scripts/buildPhone';
import { process } from '../device/node';
import type { PhoneOptions } from '../device/startPhone';
import { findNoa, toFileName, withRole } from '../routes';
import { signIn } from '../signIn';
import { startChat } from '../startChat';
import { startUser } from '../startUser';
import { createDraw } from './draw';
import { findAssets } from './findAssets';
import { findLost } from './findLost';
import { measureWith, type Letters } from './letters';

/** Settings for one run through the app that saves each screen as a web page. */
export interface Walk extends Pick<PhoneOptions, 'platform' | 'bundle' | 'folder' | 'backendUrl'> {
  routes: string[];
  letters: Letters;
  /** The folder where the pages are saved. */
  album: string;
}

const say = (text: string) => void fs.writeSync(1, `${text}\n`);

async function savePages({ routes, letters, album, ...options }: Walk): Promise<void> {
  const told = new Set<string>();
  const tellOnce = (text: string) => {
    if (!told.has(text)) say(`  ${text.slice(0, 700)}`);
    told.add(text);
  };
  const findAsset = findAssets(options.bundle);
  const measureText = measureWith(letters);
  const user = await startUser('camera', { ...options, measureText, onProblem: tellOnce });
  const draw = createDraw(user.phone.screen, (uri) =>
    /^(https?|data):/.test(uri)
      ? uri.replace(BACKEND, options.backendUrl)
      : (findAsset(uri) ?? uri),
  );
  await signIn(user);
  // Opening and closing the first chat dismisses the guide, which would cover all later screens.
  await startChat(user);
  const id = findNoa();
  for (const route of routes) {
    await user.open(withRole(route, id));
    await user.pause(1200);
    fs.writeFileSync(path.join(album, `${toFileName(route)}.html`), draw());
    say(route || 'index');
    findLost(user.phone.screen).forEach(tellOnce);
  }
}

savePages(JSON.parse(fs.readFileSync(process.argv[2]!, 'utf8')) as Walk).then(
  () => process.exit(0),
  (error: Error) => {
    say(String(error.stack));
    process.exit(1);
  },
);
