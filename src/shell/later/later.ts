import { useFocusEffect } from 'expo-router';
import { createElement, type FunctionComponent, lazy, useCallback, useState } from 'react';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { waitForTexts } from '@/core/i18n';
import { files } from '@/platform/files';
import { importLazily } from '@/platform/lazy-import';

/** A part of the app that browsers load separately. */
interface Chunk<Exports> {
  /** Undefined until the chunk is loaded. */
  exports?: Exports;
  load: () => Promise<Exports>;
}

/**
 * Defines a chunk. `load` first loads the previous chunk, because it contains shared code. `load`
 * retries while the device is offline. It rejects if a script is broken, and can then be called
 * again.
 */
function defineChunk<Exports>(
  importChunk: () => Promise<Exports>,
  previous?: Chunk<unknown>,
): Chunk<Exports> {
  const chunk: Chunk<Exports> = {
    load: async () => {
      await previous?.load();
      // Components read translations and stored images synchronously while they render, so wait
      // until both are ready.
      const [exports] = await Promise.all([importLazily(importChunk), waitForTexts(), files.ready]);
      chunk.exports = exports;
      return exports;
    },
  };
  return chunk;
}

/*
 * After the first page, browsers load these chunks one after another. The chunk of an area is
 * loaded when the user first opens one of its screens. `inSteps.js` moves shared code out of the
 * first load. To keep the first load small, files of the first page import single files of other
 * folders instead of their `index.ts`.
 */
const signInChunk = defineChunk(() => import('./sign-in'));
const startupChunk = defineChunk(() => import('./startup'), signInChunk);
const nearbyChunk = defineChunk(() => import('./nearby'), startupChunk);
const sharedChunk = defineChunk(() => import('./shared'), nearbyChunk);
const defineArea = <Exports>(importArea: () => Promise<Exports>) =>
  defineChunk(importArea, sharedChunk);

// Signed-out users see a blank page until the sign-in screen has loaded, so load it immediately.
if (!hasCompletedSignIn()) void signInChunk.load();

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

type AreaName = keyof typeof areaChunks;
type AreaExports<Area extends AreaName> = Awaited<ReturnType<(typeof areaChunks)[Area]['load']>>;

/** The names of all exports that are components. */
type ComponentName<Exports> = {
  [Name in keyof Exports]: Exports[Name] extends FunctionComponent<never> ? Name : never;
}[keyof Exports];

type PropsOf<Component> = Component extends FunctionComponent<infer Props> ? Props : never;

/** Returns a component that loads its chunk when it is first rendered. */
function createLazyComponent<Exports, Name extends ComponentName<Exports>>(
  chunk: Chunk<Exports>,
  name: Name,
): FunctionComponent<PropsOf<Exports[Name]>> {
  const getComponent = (exports: Exports) => exports[name] as FunctionComponent<object>;
  const Lazy = lazy(async () => ({ default: getComponent(await chunk.load()) }));
  return function LazyComponent(props) {
    // Lazy components of React suspend at their first render even if the code is already loaded,
    // which delays the screen. So render the loaded component directly. Keep this choice in the
    // state: a later switch would mount the component again.
    const [component] = useState(() => (chunk.exports ? getComponent(chunk.exports) : Lazy));
    return createElement(component, props as object);
  };
}

export const StartupTasks = createLazyComponent(startupChunk, 'StartupTasks');

/**
 * Delay before the preloading starts. The screen transition has ended by then, so preloading does
 * not make its animation stutter.
 */
const PRELOAD_DELAY_MS = 500;

/** Preloads the code of an area while the user is on a screen that links to the area. */
export function usePreloadArea(area: AreaName, isEnabled = true): void {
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

function withPreload<Props>(
  Component: FunctionComponent<Props>,
  area: AreaName,
): FunctionComponent<Props> {
  return function PreloadingComponent(props) {
    usePreloadArea(area);
    return createElement(Component as FunctionComponent<object>, props as object);
  };
}

/**
 * Returns a component that `nearby.ts` exports. That chunk is loaded soon after the first page.
 * While the component's screen has the focus, `area` is preloaded, because most links on the screen
 * lead there.
 */
export function createNearbyComponent<Name extends ComponentName<typeof import('./nearby')>>(
  name: Name,
  areaToPreload?: AreaName,
) {
  const Component = createLazyComponent(nearbyChunk, name);
  return areaToPreload ? withPreload(Component, areaToPreload) : Component;
}

/**
 * Returns a screen of an area. The code of the area is loaded when one of its screens is first
 * rendered.
 */
export function createLazyScreen<
  Area extends AreaName,
  Name extends ComponentName<AreaExports<Area>>,
>(area: Area, name: Name) {
  // TypeScript cannot relate `areas[area]` to the exports of a generic `Area`, so this needs a
  // cast.
  const chunk = areaChunks[area] as Chunk<unknown> as Chunk<AreaExports<Area>>;
  return createLazyComponent(chunk, name);
}
