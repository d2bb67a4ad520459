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
  load: () => Promise<Exports>;
}

/**
 * Defines a code chunk that is loaded when it is needed. `load` first loads `previous`, a chunk
 * with shared code. If `load` rejects, it can be called again.
 */
export function defineLazyCodeChunk<Exports>(
  importChunk: () => Promise<Exports>,
  previous?: LazyCodeChunk<unknown>,
): LazyCodeChunk<Exports> {
  const chunk: LazyCodeChunk<Exports> = {
    load: async () => {
      await previous?.load();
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
export type ExportedComponentName<Exports> = {
  [Name in keyof Exports]: Exports[Name] extends FunctionComponent<never> ? Name : never;
}[keyof Exports];

type PropsOf<Component> =
  Component extends FunctionComponent<infer Props extends object> ? Props : never;

/**
 * Returns a component that loads its chunk when it is first rendered. If a script of the chunk is
 * broken, React remembers the error, so the component works again only after a restart of the app.
 */
export function createLazyComponent<Exports, Name extends ExportedComponentName<Exports>>(
  chunk: LazyCodeChunk<Exports>,
  name: Name,
): FunctionComponent<PropsOf<Exports[Name]>> {
  const getComponent = (exports: Exports) => exports[name] as FunctionComponent<object>;
  const Lazy = lazy(async () => ({ default: getComponent(await chunk.load()) }));
  return function LazyComponent(props) {
    // If the code is already loaded, render the component directly, because React shows a `lazy`
    // component with a delay. Keep this choice in a state: if it changed, React would mount the
    // component again.
    const [component] = useState(() => (chunk.exports ? getComponent(chunk.exports) : Lazy));
    return createElement(component, props as object);
  };
}
