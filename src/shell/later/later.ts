import { lazy } from 'react';
import { files } from '@/platform/files';

const PAUSE = 2000;

/**
 * What the first page does without comes in one piece, right after it. In several pieces, what
 * any two of them share would move into the first load. For its sake, too, the files of the first
 * page import single files of other rooms where a room's door brings more than they need.
 */
async function load(): Promise<typeof import('./everything')> {
  try {
    const everything = await import('./everything');
    // Screens look up stored pictures while they draw.
    await files.ready;
    return everything;
  } catch (error) {
    // Only the network is worth waiting for.
    if ((error as Error).name !== 'AsyncRequireError') throw error;
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
    return load();
  }
}

type Everything = Awaited<ReturnType<typeof load>>;

/** A screen, or another component, that loads after the first page. */
export const later = <Name extends keyof Everything>(name: Name) =>
  lazy(async () => ({ default: (await load())[name] }));
