import { useFocusEffect } from 'expo-router';
import { createElement, useCallback, type ComponentProps, type FunctionComponent } from 'react';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import {
  createLazyComponent,
  defineLazyCodeChunk,
  PRELOAD_DELAY_MS,
  type LazyCodeChunk,
} from './lazyChunk';

/*
 * Defines the chunks in which browsers load the code that the first page does not need, and creates
 * components whose code is in these chunks.
 *
 * After the first page, browsers load four chunks one after another: sign-in, startup, preloaded and
 * shared. All other screens belong to areas, such as the moments. Each area has its own chunk, which
 * is loaded when the user first opens one of its screens. To add an area, add a file to `areas/` and
 * a line to `lazyChunksByAppArea`.
 *
 * To keep the first load small, files of the first page import single files of other folders instead
 * of their `index.ts`.
 */

/** The sign-in screen. This chunk is loaded first, because new users begin with this screen. */
const signInChunk = defineLazyCodeChunk(() => import('./sign-in'));
/** Services that run while the app is open, on every screen. */
const startupChunk = defineLazyCodeChunk(() => import('./startup'), { after: signInChunk });
/** Screens and menus that are only one press away from the first page. */
const preloadedChunk = defineLazyCodeChunk(() => import('./preloaded'), { after: startupChunk });
/**
 * Contains the code that several areas use, so that browsers load this code only once. The file
 * `shared.ts` itself is empty, because the bundler adds the code automatically in web builds.
 */
const sharedChunk = defineLazyCodeChunk(() => import('./shared'), { after: preloadedChunk });
const defineAppAreaChunk = <Exports>(importArea: () => Promise<Exports>) =>
  defineLazyCodeChunk(importArea, { after: sharedChunk });

const lazyChunksByAppArea = {
  account: defineAppAreaChunk(() => import('./areas/account')),
  call: defineAppAreaChunk(() => import('./areas/call')),
  chat: defineAppAreaChunk(() => import('./areas/chat')),
  community: defineAppAreaChunk(() => import('./areas/community')),
  devtools: defineAppAreaChunk(() => import('./areas/devtools')),
  'discover-role': defineAppAreaChunk(() => import('./areas/discover-role')),
  economy: defineAppAreaChunk(() => import('./areas/economy')),
  'gift-shop': defineAppAreaChunk(() => import('./areas/gift-shop')),
  group: defineAppAreaChunk(() => import('./areas/group')),
  moments: defineAppAreaChunk(() => import('./areas/moments')),
  'role-editor': defineAppAreaChunk(() => import('./areas/role-editor')),
  'sign-in': signInChunk,
};

type AppArea = keyof typeof lazyChunksByAppArea;
/** The names of the screens that an area exports. */
type ScreenName<InArea extends AppArea> = keyof Awaited<
  ReturnType<(typeof lazyChunksByAppArea)[InArea]['load']>
>;

export const StartupTasks = createLazyComponent(startupChunk, (chunk) => chunk.StartupTasks);

/** Preloads the code of an area while the user is on a screen that links to the area. */
export function usePreloadAppArea(area: AppArea, isEnabled = true): void {
  useFocusEffect(
    useCallback(() => {
      if (!isEnabled) return undefined;
      const timer = setTimeout(() => {
        // Ignore errors: when the user opens a screen of the area, the app loads the code again and
        // shows errors.
        lazyChunksByAppArea[area].load().catch(() => undefined);
      }, PRELOAD_DELAY_MS);
      return () => clearTimeout(timer);
    }, [area, isEnabled]),
  );
}

type PreloadedComponents = typeof import('./preloaded');

/**
 * Returns a component that `preloaded.ts` exports. The code of all these components is loaded soon
 * after the first page.
 *
 * If a screen often leads to one area, pass this area as `areaToPreload`. Its code is then loaded
 * while the screen has the focus.
 */
export function createPreloadedComponent<Name extends keyof PreloadedComponents>(
  name: Name,
  areaToPreload?: AppArea,
) {
  type Props = ComponentProps<PreloadedComponents[Name]> & object;
  const Component = createLazyComponent<PreloadedComponents, Props>(
    preloadedChunk,
    (chunk) => chunk[name] as FunctionComponent<Props>,
  );
  if (!areaToPreload) return Component;
  return function PreloadingComponent(props: Props) {
    usePreloadAppArea(areaToPreload);
    return createElement(Component, props);
  };
}

/**
 * Returns a component for a screen of an area. The code of the area is loaded when one of its
 * screens is first rendered.
 */
export function createLazyScreen<InArea extends AppArea>(
  area: InArea,
  name: ScreenName<InArea>,
): FunctionComponent {
  const chunk: LazyCodeChunk<Record<PropertyKey, FunctionComponent>> = lazyChunksByAppArea[area];
  return createLazyComponent(chunk, (screens) => screens[name]!);
}

/** Starts loading the sign-in screen if the user is signed out. */
export function preloadSignIn(): void {
  // Ignore errors: when the screen opens, it loads the code again and shows errors.
  if (!hasCompletedSignIn()) signInChunk.load().catch(() => undefined);
}
