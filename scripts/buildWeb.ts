/*
 * Defines where the web app is built and from which sources, and builds it through the shared hash
 * check, so unchanged sources cost no new build.
 */
import path from 'node:path';
import { appSourcePaths, buildIfChanged, type BuildOptions } from './buildIfChanged';
import { PROJECT_ROOT } from './runCommand';

export const webAppBuildDir = path.resolve(process.env.WEB_DIR ?? path.join(PROJECT_ROOT, 'dist'));

export const webSourcePaths = [...appSourcePaths, 'public'];

/** Makes a production build for browsers, unless one exists for the current sources. */
export const buildWebIfChanged = (build: Omit<BuildOptions, 'platform' | 'args'>): Promise<void> =>
  buildIfChanged({ ...build, platform: 'web' });

export const buildWebApp = (): Promise<void> =>
  buildWebIfChanged({ name: 'the web app', dir: webAppBuildDir, sourcePaths: webSourcePaths });

// Builds only when started directly, so importing the paths or functions triggers nothing.
if (require.main === module) {
  buildWebApp().catch((error: Error) => {
    console.error(error.message);
    process.exitCode = 1;
  });
}
