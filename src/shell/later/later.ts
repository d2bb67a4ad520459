import { type ComponentProps, createElement, type FunctionComponent, lazy, useState } from 'react';
import { files } from '@/platform/files';

type Everything = typeof import('./everything');

const PAUSE = 2000;

let loaded: Everything | undefined;

export const getLoaded = (): Everything | undefined => loaded;

/**
 * What the first page does without comes in one piece, right after it. In several pieces, what
 * any two of them share would move into the first load. For its sake, too, the files of the first
 * page import single files of other rooms where a room's door brings more than they need.
 */
async function load(): Promise<Everything> {
  try {
    const everything = await import('./everything');
    // Screens look up stored pictures while they draw.
    await files.ready;
    loaded = everything;
    return everything;
  } catch (error) {
    // Only the network is worth waiting for.
    if ((error as Error).name !== 'AsyncRequireError') throw error;
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
    return load();
  }
}

type ComponentName = Exclude<keyof Everything, 'readFirstPage'>;

/** A screen, or another component, that loads after the first page. */
export function later<Name extends ComponentName>(
  name: Name,
): FunctionComponent<ComponentProps<Everything[Name]>> {
  const Lazy = lazy(async () => ({ default: (await load())[name] }));
  return function Later(props) {
    // A lazy component suspends when it is first drawn even if its code is there, and React then
    // holds back the screen for a moment. The choice stays, so that nothing is mounted twice.
    const [component] = useState(() => loaded?.[name] ?? Lazy);
    return createElement(component as FunctionComponent<object>, props as object);
  };
}
