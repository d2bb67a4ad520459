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
 * After the first page, browsers load these chunks one after another. The chunk of an area is
 * loaded when the user first opens one of its screens. `inSteps.js` moves shared code out of the
 * first load. To keep the first load small, files of the first page import single files of other
 * folders instead of their `index.ts`.
 */
/** The sign-in screen, which new users wait for. */
const signInChunk = defineChunk(() => import('./sign-in'));
/** Services that run as long as the app. */
const startupChunk = defineChunk(() => import('./startup'), signInChunk);
/** Screens and menus that are one press away from the first page. */
const nearbyChunk = defineChunk(() => import('./nearby'), startupChunk);
/** Code that several feature areas share, for example the moments and the calls. */
const sharedChunk = defineChunk(() => import('./shared'), nearbyChunk);
const defineArea = <Exports>(importArea: () => Promise<Exports>) =>
  defineChunk(importArea, sharedChunk);

// Signed-out users see a blank page until the sign-in screen has loaded, so load it immediately.
// Ignore errors: the screen loads the code again and shows errors.
if (!hasCompletedSignIn()) signInChunk.load().catch(() => undefined);

const areaChunks = {
  account: defineArea(() => import('./areas/account')),
  call: defineArea(() => import('./areas/call')),
  chat: defineArea(() => import('./areas/chat')),
  community: defineArea(() => import('./areas/community')),
  devtools: defineArea(() => import('./areas/devtools')),
  'discover-role': defineArea(() => import('./areas/discover-role')),
  economy: defineArea(() => import('./areas/economy')),
  'gift-shop': defineArea(() => import('./areas/gift-shop')),
  group: defineArea(() => import('./areas/group')),
  moments: defineArea(() => import('./areas/moments')),
  'role-editor': defineArea(() => import('./areas/role-editor')),
  'sign-in': signInChunk,
};

type FeatureAreaName = keyof typeof areaChunks;
type FeatureAreaExports<Area extends FeatureAreaName> = Awaited<
  ReturnType<(typeof areaChunks)[Area]['load']>
>;

export const StartupTasks = createLazyComponent(startupChunk, 'StartupTasks');

/** Preloads the code of an area while the user is on a screen that links to the area. */
export function usePreloadArea(area: FeatureAreaName, isEnabled = true): void {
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
    usePreloadArea(area);
    return createElement(Component, props);
  };
}

/**
 * Returns a component that `nearby.ts` exports. That chunk is loaded soon after the first page.
 * While the component's screen has the focus, `area` is preloaded, because most links on the screen
 * lead there.
 */
export function createNearbyComponent<Name extends ComponentName<typeof import('./nearby')>>(
  name: Name,
  areaToPreload?: FeatureAreaName,
) {
  const Component = createLazyComponent(nearbyChunk, name);
  return areaToPreload ? withPreload(Component, areaToPreload) : Component;
}

/**
 * Returns a screen of an area. The code of the area is loaded when one of its screens is first
 * rendered.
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
