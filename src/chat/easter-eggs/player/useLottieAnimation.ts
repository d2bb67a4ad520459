import { useEffect, useState } from 'react';
import { runInBackground } from '@/core/diagnostics';
import type { LottieAnimation } from './lottie';

type AnimationLoader = () => Promise<{ default: unknown }>;

/** The animation for festivals that have no animation of their own. */
const importDefaultAnimation: AnimationLoader = () =>
  import('../../../../assets/animations/spring-festival.json');

/**
 * Maps names to animation files. The files are large, so the app loads them only during a festival.
 */
const ANIMATION_LOADERS: Partial<Record<string, AnimationLoader>> = {
  snow: () => import('../../../../assets/animations/snow.json'),
  springFestival: importDefaultAnimation,
  qixiFestival: () => import('../../../../assets/animations/qixi-festival.json'),
};

async function loadAnimation(name: string): Promise<LottieAnimation> {
  const importAnimation = ANIMATION_LOADERS[name] ?? importDefaultAnimation;
  const file = await importAnimation();
  // The cast is needed because the type describes only the parts of the format that the player
  // supports.
  return file.default as LottieAnimation;
}

/** Loads an animation. Returns undefined while the file is loading, and if it cannot be loaded. */
export function useLottieAnimation(name: string): LottieAnimation | undefined {
  const [loaded, setLoaded] = useState<{ name: string; animation: LottieAnimation }>();
  useEffect(() => {
    let isCurrent = true;
    const load = async () => {
      const animation = await loadAnimation(name);
      if (isCurrent) setLoaded({ name, animation });
    };
    runInBackground(load(), { module: 'EasterEgg', operation: 'load animation' });
    return () => {
      isCurrent = false;
    };
  }, [name]);
  return loaded?.name === name ? loaded.animation : undefined;
}
