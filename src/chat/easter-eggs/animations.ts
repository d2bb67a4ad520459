/*
 * Loads a festival's Lottie animation by its key, importing the JSON file only when its function
 * is called.
 */
import type { LottieAnimation } from './player/lottie';

type ReadAnimation = () => Promise<LottieAnimation>;

const read = async (file: Promise<{ default: unknown }>) => (await file).default as LottieAnimation;

/** They load when a festival has come. */
export const EASTER_EGG_LOTTIE_SOURCES: Record<string, ReadAnimation> = {
  snow: () => read(import('../../../assets/animations/snow.json')),
  springFestival: () => read(import('../../../assets/animations/spring-festival.json')),
  qixiFestival: () => read(import('../../../assets/animations/qixi-festival.json')),
};

/**
 * An unknown name falls back to the Spring Festival animation, so a wrong key does not fail here.
 */
export const readAnimation = (name: string): Promise<LottieAnimation> =>
  (EASTER_EGG_LOTTIE_SOURCES[name] ?? EASTER_EGG_LOTTIE_SOURCES.springFestival!)();
