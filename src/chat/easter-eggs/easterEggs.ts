import { parse } from 'date-fns/parse';

export interface EasterEggConfig {
  /** First and last second, as clocks show them where the user is. */
  start: string;
  end: string;
  /** What the user has to write, and what the role answers aloud. */
  content: string;
  /** The name of its animation. */
  lottieSource: string;
  lottieConfig: {
    speed?: number;
    /** Milliseconds. */
    duration?: number;
    resizeMode?: 'contain' | 'cover';
    /** Height of a band at the bottom that stays free. */
    style?: { bottom?: number };
  };
  /** Names the egg in analytics and in the cache of greetings. */
  trackInfo: string;
}

/** The first one whose time it is counts. The greetings are the same in every language. */
export const EASTER_EGG_CONFIG: EasterEggConfig[] = [
  {
    trackInfo: 'spring_festival',
    start: '2026-02-16 00:00:00',
    end: '2026-02-25 23:59:59',
    content: '春節快樂',
    lottieSource: 'springFestival',
    lottieConfig: { speed: 0.7, duration: 3000, style: { bottom: 200 } },
  },
  {
    trackInfo: 'qixi_festival',
    start: '2026-08-18 20:00:00',
    end: '2026-08-20 05:00:00',
    content: '七夕快樂',
    lottieSource: 'qixiFestival',
    lottieConfig: { speed: 1.5, duration: 5000, resizeMode: 'cover', style: { bottom: 0 } },
  },
];

const readTime = (time: string): number => parse(time, 'yyyy-MM-dd HH:mm:ss', 0).getTime();

export function getActiveEasterEggConfig(
  configs: readonly EasterEggConfig[],
): EasterEggConfig | null {
  // The last second counts whole.
  const now = Math.floor(Date.now() / 1000) * 1000;
  const isActive = ({ content, start, end }: EasterEggConfig) =>
    content.trim() !== '' && readTime(start) <= now && now <= readTime(end);
  return configs.find(isActive) ?? null;
}
