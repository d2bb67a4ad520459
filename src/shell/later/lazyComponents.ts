import { useFocusEffect } from 'expo-router';
import { createElement, type FunctionComponent, useCallback } from 'react';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import {
  createLazyComponent,
  defineLazyCodeChunk,
  PRELOAD_DELAY_MS,
  type ExportedComponentName,
  type LazyCodeChunk,
} from './lazyChunk';

/*
 * Defines the chunks in which browsers load the code that the first page does not need, and creates
 * components whose code is in these chunks.
 *
 * After the first page, browsers load four chunks one after another: sign-in, startup, nearby and
 * shared. Each feature area also has a chunk, which is loaded when the user first opens one of its
 * screens. To add an area, add a file to `areas/` and a line to `featureChunks`.
 *
 * To keep the first load small, files of the first page import single files of other folders instead
 * of their `index.ts`.
 */

/** The sign-in screen. This chunk is loaded first, because new users begin with this screen. */
const signInChunk = defineLazyCodeChunk(() => import('./sign-in'));
/** Services that run while the app is open, on every screen. */
const startupChunk = defineLazyCodeChunk(() => import('./startup'), signInChunk);
/** Screens and menus that are only one press away from the first page. */
const likelyNextScreensChunk = defineLazyCodeChunk(() => import('./nearby'), startupChunk);
/**
 * Contains the code that several feature areas use, so that browsers load this code only once. The
 * file `shared.ts` itself is empty, because the bundler adds the code automatically in web builds.
 */
const sharedChunk = defineLazyCodeChunk(() => import('./shared'), likelyNextScreensChunk);
const defineLazyFeatureChunk = <Exports>(importFeature: () => Promise<Exports>) =>
  defineLazyCodeChunk(importFeature, sharedChunk);

const featureChunks = {
  account: defineLazyFeatureChunk(() => import('./areas/account')),
  call: defineLazyFeatureChunk(() => import('./areas/call')),
  chat: defineLazyFeatureChunk(() => import('./areas/chat')),
  community: defineLazyFeatureChunk(() => import('./areas/community')),
  devtools: defineLazyFeatureChunk(() => import('./areas/devtools')),
  'discover-role': defineLazyFeatureChunk(() => import('./areas/discover-role')),
  economy: defineLazyFeatureChunk(() => import('./areas/economy')),
  'gift-shop': defineLazyFeatureChunk(() => import('./areas/gift-shop')),
  group: defineLazyFeatureChunk(() => import('./areas/group')),
  moments: defineLazyFeatureChunk(() => import('./areas/moments')),
  'role-editor': defineLazyFeatureChunk(() => import('./areas/role-editor')),
  'sign-in': signInChunk,
};

type FeatureChunkName = keyof typeof featureChunks;
type FeatureChunkExports<Area extends FeatureChunkName> = Awaited<
  ReturnType<(typeof featureChunks)[Area]['load']>
>;

export const StartupTasks = createLazyComponent(startupChunk, 'StartupTasks');

/** Preloads the code of an area while the user is on a screen that links to the area. */
export function usePreloadFeatureChunk(feature: FeatureChunkName, isEnabled = true): void {
  useFocusEffect(
    useCallback(() => {
      if (!isEnabled) return undefined;
      const timer = setTimeout(() => {
        // Ignore errors: when the user opens a screen of the area, the app loads the code again and
        // shows errors.
        featureChunks[feature].load().catch(() => undefined);
      }, PRELOAD_DELAY_MS);
      return () => clearTimeout(timer);
    }, [feature, isEnabled]),
  );
}

function withFeaturePreloadOnFocus<Props extends object>(
  Component: FunctionComponent<Props>,
  feature: FeatureChunkName,
): FunctionComponent<Props> {
  return function PreloadingComponent(props) {
    usePreloadFeatureChunk(feature);
    return createElement(Component, props);
  };
}

/**
 * Returns a component that `nearby.ts` exports. The code of all these components is loaded soon
 * after the first page.
 *
 * If a screen often leads to one feature, pass the feature as `featureToPreload`. Its code is then
 * loaded while the screen has the focus.
 */
export function createPreloadedComponent<
  Name extends ExportedComponentName<typeof import('./nearby')>,
>(name: Name, featureToPreload?: FeatureChunkName) {
  const Component = createLazyComponent(likelyNextScreensChunk, name);
  return featureToPreload ? withFeaturePreloadOnFocus(Component, featureToPreload) : Component;
}

/**
 * Returns a component for a screen of a feature area, such as the moments. The code of the area is
 * loaded when one of its screens is first rendered.
 */
export function createLazyScreen<
  Area extends FeatureChunkName,
  Name extends ExportedComponentName<FeatureChunkExports<Area>>,
>(feature: Area, name: Name) {
  // TypeScript cannot relate `featureChunks[feature]` to the exports of a generic `Area`, so this
  // needs a cast.
  const chunk = featureChunks[feature] as LazyCodeChunk<unknown> as LazyCodeChunk<
    FeatureChunkExports<Area>
  >;
  return createLazyComponent(chunk, name);
}

/** Starts loading the sign-in screen if the user is signed out. */
export function preloadSignIn(): void {
  // Ignore errors: when the screen opens, it loads the code again and shows errors.
  if (!hasCompletedSignIn()) signInChunk.load().catch(() => undefined);
}
