import fs from 'node:fs';
import path from 'node:path';
import { appSourcePaths, buildIfChanged } from './buildIfChanged';
import { PROJECT_ROOT } from './runCommand';

export const PHONE_PLATFORMS = ['android', 'ios'] as const;
export type PhonePlatform = (typeof PHONE_PLATFORMS)[number];

const BUILD_NAMES = { android: 'the Android app', ios: 'the iPhone app' };

/** The backend's URL in phone bundles. The simulated phones replace it with the real URL. */
export const BACKEND_URL_PLACEHOLDER = 'http://backend.phone';

/**
 * Builds the app's bundle for a phone as readable JavaScript, unless a bundle of the current
 * sources exists. Resolves to the path of the bundle.
 */
export async function buildPhoneBundle(platform: PhonePlatform): Promise<string> {
  const dir = path.join(PROJECT_ROOT, '.cache/phones', platform);
  await buildIfChanged({
    name: BUILD_NAMES[platform],
    platform,
    dir,
    sourcePaths: appSourcePaths,
    args: ['--no-bytecode', '--no-minify'],
    settings: { EXPO_PUBLIC_API_URL: BACKEND_URL_PLACEHOLDER },
  });
  const scripts = path.join(dir, '_expo/static/js', platform);
  const script = fs.readdirSync(scripts).find((file) => file.endsWith('.js'));
  return path.join(scripts, script!);
}
