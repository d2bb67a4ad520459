import { parse } from 'date-fns/parse';

export interface EasterEggConfig {
  /** The first and the last second of the festival, in the device's time zone. */
  start: string;
  end: string;
  /**
   * The greeting of the festival, which is not translated. If the user sends a text with this
   * greeting, an animation plays and the role says the greeting, too.
   */
  content: string;
  /** The animation to play, as a key of `ANIMATION_LOADERS`. */
  lottieSource: string;
  lottieConfig: {
    speed?: number;
    /** How long the animation is shown, in milliseconds. */
    duration?: number;
    resizeMode?: 'contain' | 'cover';
    /** `bottom` is the space between the animation and the bottom of the screen, in points. */
    style?: { bottom?: number };
  };
  /**
   * The id of the festival in analytics events and in the audio cache, such as "spring_festival".
   */
  trackInfo: string;
}

/**
 * The festivals whose greetings start an animation in the chat. If two festivals overlap, only the
 * first one in this list counts.
 */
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

const parseTime = (time: string): number => parse(time, 'yyyy-MM-dd HH:mm:ss', 0).getTime();

export function getActiveEasterEggConfig(
  configs: readonly EasterEggConfig[],
): EasterEggConfig | null {
  // `end` has no milliseconds, but the festival lasts until the end of that second. So ignore the
  // milliseconds of the current time.
  const now = Math.floor(Date.now() / 1000) * 1000;
  const isActive = ({ content, start, end }: EasterEggConfig) =>
    content.trim() !== '' && parseTime(start) <= now && now <= parseTime(end);
  return configs.find(isActive) ?? null;
}
