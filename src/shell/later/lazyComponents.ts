import { useFocusEffect } from 'expo-router';
import { createElement, type FunctionComponent, useCallback } from 'react';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import {
  createLazyComponent,
  defineChunk,
  PRELOAD_DELAY_MS,
  type Chunk,
  type ComponentName,
} from './lazyChunk';

/*
 * Defines the chunks in which browsers load the code that the first page does not need, and creates
 * components whose code is in these chunks.
 *
 * After the first page, browsers load four chunks one after another: sign-in, startup, nearby and
 * shared. Each feature area also has a chunk, which is loaded when the user first opens one of its
 * screens. To add an area, add a file to `areas/` and a line to `areaChunks`.
 *
 * To keep the first load small, files of the first page import single files of other folders instead
 * of their `index.ts`.
 */

/** The sign-in screen, which new users see first. */
const signInChunk = defineChunk(() => import('./sign-in'));
/** Services that run while the app is open, on every screen. */
const startupChunk = defineChunk(() => import('./startup'), signInChunk);
/** Screens and menus that are only one press away from the first page. */
const nearbyChunk = defineChunk(() => import('./nearby'), startupChunk);
/**
 * Code that several feature areas use. The file `shared.ts` is empty, but the build moves such code
 * into its chunk (see `inSteps.js`).
 */
const sharedChunk = defineChunk(() => import('./shared'), nearbyChunk);
const defineAreaChunk = <Exports>(importArea: () => Promise<Exports>) =>
  defineChunk(importArea, sharedChunk);

const areaChunks = {
  account: defineAreaChunk(() => import('./areas/account')),
  call: defineAreaChunk(() => import('./areas/call')),
  chat: defineAreaChunk(() => import('./areas/chat')),
  community: defineAreaChunk(() => import('./areas/community')),
  devtools: defineAreaChunk(() => import('./areas/devtools')),
  'discover-role': defineAreaChunk(() => import('./areas/discover-role')),
  economy: defineAreaChunk(() => import('./areas/economy')),
  'gift-shop': defineAreaChunk(() => import('./areas/gift-shop')),
  group: defineAreaChunk(() => import('./areas/group')),
  moments: defineAreaChunk(() => import('./areas/moments')),
  'role-editor': defineAreaChunk(() => import('./areas/role-editor')),
  'sign-in': signInChunk,
};

type FeatureAreaName = keyof typeof areaChunks;
type FeatureAreaExports<Area extends FeatureAreaName> = Awaited<
  ReturnType<(typeof areaChunks)[Area]['load']>
>;

export const StartupTasks = createLazyComponent(startupChunk, 'StartupTasks');

/** Preloads the code of an area while the user is on a screen that links to the area. */
export function usePreloadFeatureArea(area: FeatureAreaName, isEnabled = true): void {
  useFocusEffect(
    useCallback(() => {
      if (!isEnabled) return undefined;
      const timer = setTimeout(() => {
        // Ignore errors: when the user opens a screen of the area, the app loads the code again and
        // shows errors.
        areaChunks[area].load().catch(() => undefined);
      }, PRELOAD_DELAY_MS);
      return () => clearTimeout(timer);
    }, [area, isEnabled]),
  );
}

function withPreload<Props extends object>(
  Component: FunctionComponent<Props>,
  area: FeatureAreaName,
): FunctionComponent<Props> {
  return function PreloadingComponent(props) {
    usePreloadFeatureArea(area);
    return createElement(Component, props);
  };
}

/**
 * Returns a component that `nearby.ts` exports. Its code is loaded soon after the first page.
 *
 * If a screen mostly leads to one feature area, pass this area as `areaToPreload`. The code of the
 * area is then loaded while the screen has the focus.
 */
export function createPreloadedComponent<Name extends ComponentName<typeof import('./nearby')>>(
  name: Name,
  areaToPreload?: FeatureAreaName,
) {
  const Component = createLazyComponent(nearbyChunk, name);
  return areaToPreload ? withPreload(Component, areaToPreload) : Component;
}

/**
 * Returns a component for a screen of a feature area, such as the moments. The code of the area is
 * loaded when one of its screens is first rendered.
 */
export function createLazyScreen<
  Area extends FeatureAreaName,
  Name extends ComponentName<FeatureAreaExports<Area>>,
>(area: Area, name: Name) {
  // TypeScript cannot relate `areaChunks[area]` to the exports of a generic `Area`, so this needs a
  // cast.
  const chunk = areaChunks[area] as Chunk<unknown> as Chunk<FeatureAreaExports<Area>>;
  return createLazyComponent(chunk, name);
}

/** Starts loading the sign-in screen if the user is signed out. */
export function preloadSignIn(): void {
  // Ignore errors: when the screen opens, it loads the code again and shows errors.
  if (!hasCompletedSignIn()) signInChunk.load().catch(() => undefined);
}
