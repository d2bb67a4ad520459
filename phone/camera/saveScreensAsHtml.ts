import fs from 'node:fs';
import path from 'node:path';
import { BACKEND_URL_PLACEHOLDER } from '../../scripts/buildPhoneBundle';
import { process } from '../device/node';
import type { PhoneOptions } from '../device/startPhone';
import { addRoleIdToRoute, findNoaRoleId, toFileName } from '../screenRoutes';
import { signIn } from '../signIn';
import { openFirstChat } from '../openFirstChat';
import { startSimulatedUser } from '../startSimulatedUser';
import { createScreenToHtmlRenderer } from './createScreenToHtmlRenderer';
import { createAssetFinder } from './createAssetFinder';
import { findRenderingFaults } from './findRenderingFaults';
import { createTextMeasurerFromWidths, type CharacterWidthsByFont } from './widthsByFont';

export interface SaveScreensAsHtmlOptions extends Pick<
  PhoneOptions,
  'platform' | 'bundle' | 'folder' | 'backendUrl'
> {
  routes: string[];
  characterWidths: CharacterWidthsByFont;
  outputFolder: string;
}

const printLine = (text: string) => void fs.writeSync(1, `${text}\n`);

async function saveScreensAsHtml({
  routes,
  characterWidths,
  outputFolder,
  ...options
}: SaveScreensAsHtmlOptions): Promise<void> {
  const printed = new Set<string>();
  const printOnce = (text: string) => {
    if (!printed.has(text)) printLine(`  ${text.slice(0, 700)}`);
    printed.add(text);
  };
  const findAsset = createAssetFinder(options.bundle);
  const measureText = createTextMeasurerFromWidths(characterWidths);
  const user = await startSimulatedUser('camera', {
    ...options,
    measureText,
    onProblem: printOnce,
  });
  const renderHtml = createScreenToHtmlRenderer(user.phone.screen, (uri) =>
    /^(https?|data):/.test(uri)
      ? uri.replace(BACKEND_URL_PLACEHOLDER, options.backendUrl)
      : (findAsset(uri) ?? uri),
  );
  await signIn(user);
  // Open the first chat once, so that the guide for new users disappears. Otherwise, the guide
  // would cover all later screens.
  await openFirstChat(user);
  const id = findNoaRoleId();
  for (const route of routes) {
    await user.open(addRoleIdToRoute(route, id));
    await user.pause(1200);
    fs.writeFileSync(path.join(outputFolder, `${toFileName(route)}.html`), renderHtml());
    printLine(route || 'index');
    findRenderingFaults(user.phone.screen).forEach(printOnce);
  }
}

saveScreensAsHtml(
  JSON.parse(fs.readFileSync(process.argv[2]!, 'utf8')) as SaveScreensAsHtmlOptions,
).then(
  () => process.exit(0),
  (error: Error) => {
    printLine(String(error.stack));
    process.exit(1);
  },
);
