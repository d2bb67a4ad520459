import { useFocusEffect } from 'expo-router';
import { createElement, useCallback, type FunctionComponent } from 'react';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import {
  createLazyComponent,
  defineLazyCodeChunk,
  PRELOAD_DELAY_MS,
  type ComponentName,
  type LazyCodeChunk,
} from './lazyChunk';

/*
 * Defines the chunks in which browsers load the code that the first page does not need, and creates
 * components whose code is in these chunks.
 *
 * To keep the first load small, files of the first page import single files of other folders instead
 * of their `index.ts`.
 */

/** The sign-in screen. This chunk is loaded first, because new users begin with this screen. */
const signInChunk = defineLazyCodeChunk(() => import('./sign-in'));
/** Services that run while the app is open, on every screen. */
const startupChunk = defineLazyCodeChunk(() => import('./startup'), { loadAfter: signInChunk });
/** Screens and menus that are only one press away from the first page. */
const preloadedChunk = defineLazyCodeChunk(() => import('./preloaded'), {
  loadAfter: startupChunk,
});
/**
 * Contains the code that several areas use, so that browsers load this code only once. The file
 * `shared.ts` itself is empty, because the bundler adds the code automatically in web builds.
 */
const sharedChunk = defineLazyCodeChunk(() => import('./shared'), { loadAfter: preloadedChunk });

const defineAreaChunk = <Exports>(importArea: () => Promise<Exports>) =>
  defineLazyCodeChunk(importArea, { loadAfter: sharedChunk });

/**
 * One code chunk for each area of the app. A chunk is loaded when the user first opens one of its
 * screens, or earlier if it is preloaded. To add an area, add a file to `areas/` and a line here.
 */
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

type AreaChunks = typeof areaChunks;
type AppArea = keyof AreaChunks;
type ScreenName<Area extends AppArea> = keyof NonNullable<AreaChunks[Area]['exports']> & string;
/**
 * The screens that an area of the app exports. A screen with required props causes a type error in
 * `createLazyScreen`.
 */
type Screens = Record<string, FunctionComponent>;

/** Returns a component that shows a screen, and first loads the screen's code if necessary. */
export function createLazyScreen<Area extends AppArea>(
  area: Area,
  name: ScreenName<Area>,
): FunctionComponent {
  const chunk: LazyCodeChunk<Screens> = areaChunks[area];
  return createLazyComponent(chunk, name);
}

/**
 * Returns a component that `preloaded.ts` exports. The code of all these components is loaded soon
 * after the first page.
 */
export const createPreloadedComponent = <Name extends ComponentName<typeof import('./preloaded')>>(
  name: Name,
) => createLazyComponent(preloadedChunk, name);

export const StartupTasks = createLazyComponent(startupChunk, 'StartupTasks');

/**
 * Loads a chunk before the user needs it. Ignores errors: when the user opens a screen of the chunk,
 * the app loads the code again and shows errors.
 */
function preload(chunk: LazyCodeChunk<unknown>): void {
  chunk.load().catch(() => undefined);
}

export function preloadSignIn(): void {
  if (!hasCompletedSignIn()) preload(signInChunk);
}

/** Preloads the code of an area while the user is on a screen that links to the area. */
export function usePreloadAppArea(area: AppArea, isEnabled = true): void {
  useFocusEffect(
    useCallback(() => {
      if (!isEnabled) return undefined;
      const timer = setTimeout(() => preload(areaChunks[area]), PRELOAD_DELAY_MS);
      return () => clearTimeout(timer);
    }, [area, isEnabled]),
  );
}

/** Wraps a screen, so that it preloads the code of an area that users often open next. */
export const withPreloadedArea = (Screen: FunctionComponent, area: AppArea): FunctionComponent =>
  function PreloadingScreen() {
    usePreloadAppArea(area);
    return createElement(Screen);
  };
