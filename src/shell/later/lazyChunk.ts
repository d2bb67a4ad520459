import { createElement, type FunctionComponent, lazy, useState } from 'react';
import { waitForTranslations } from '@/core/i18n';
import { files } from '@/platform/files';
import { importCodeChunkWithRetry } from '@/platform/lazy-import';

/**
 * Delay before the preloading starts, so that it does not make the animation of the screen
 * transition stutter.
 */
export const PRELOAD_DELAY_MS = 500;

/** A part of the app that browsers load separately. */
export interface LazyCodeChunk<Exports> {
  /** Undefined until the chunk is loaded. */
  exports?: Exports;
  /** Waits while there is no network. So it rejects only if a script of the chunk is broken. */
  load: () => Promise<Exports>;
}

/**
 * Defines a code chunk. Its `load` function first loads the chunk `loadAfter`, because the bundler
 * moves shared modules to earlier chunks (see `inSteps.js`).
 */
export function defineLazyCodeChunk<Exports>(
  importChunk: () => Promise<Exports>,
  { loadAfter }: { loadAfter?: LazyCodeChunk<unknown> } = {},
): LazyCodeChunk<Exports> {
  const chunk: LazyCodeChunk<Exports> = {
    load: async () => {
      await loadAfter?.load();
      // Components read translations and stored images synchronously while they render, so wait
      // until both are ready.
      const [exports] = await Promise.all([
        importCodeChunkWithRetry(importChunk),
        waitForTranslations(),
        files.ready,
      ]);
      chunk.exports = exports;
      return exports;
    },
  };
  return chunk;
}

/** The names of all exports that are components. */
export type ComponentName<Exports> = {
  [Name in keyof Exports]: Exports[Name] extends FunctionComponent<never> ? Name : never;
}[keyof Exports];

/**
 * Returns a component that loads the chunk's component `name` when it is first rendered. If a
 * script of the chunk is broken, React remembers the error until the app restarts.
 */
export function createLazyComponent<Exports, Name extends ComponentName<Exports>>(
  chunk: LazyCodeChunk<Exports>,
  name: Name,
): Exports[Name] {
  const getComponent = (exports: Exports) => exports[name] as FunctionComponent;
  const Lazy = lazy(async () => ({ default: getComponent(await chunk.load()) }));
  function LazyComponent(props: object) {
    // Render loaded components directly, because React shows a `lazy` component with a delay. Keep
    // the choice in state, because React would remount the component if the choice changed.
    const [component] = useState(() => (chunk.exports ? getComponent(chunk.exports) : Lazy));
    return createElement(component, props);
  }
  // `LazyComponent` passes all props on, so it has the type of the component in the chunk.
  return LazyComponent as Exports[Name];
}
