import { useEffect, useEffectEvent, useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { runInBackground } from '@/core/diagnostics';
import type { Contact } from '@/model';
import { MAX_APP_WIDTH } from '@/ui/kit';
import type { EasterEggConfig } from './easterEggs';
import type { LottieAnimation } from './player/lottie';
import { LottiePlayer } from './player/LottiePlayer';
import { useGreeting } from './useGreeting';

const DEFAULT_DURATION_MS = 4000;
const FADE_MS = 400;

interface EasterEggProps {
  config: EasterEggConfig;
  /**
   * The role that speaks the greeting. If the role has no voice, the animation plays without sound.
   */
  contact: Contact;
  /** Called after the animation and the greeting have ended. */
  onDismiss: () => void;
}

/**
 * Maps names to animation files. The files are large, so the app loads them only during a festival.
 */
const ANIMATION_IMPORTS: Record<string, () => Promise<{ default: unknown }>> = {
  snow: () => import('../../../assets/animations/snow.json'),
  springFestival: () => import('../../../assets/animations/spring-festival.json'),
  qixiFestival: () => import('../../../assets/animations/qixi-festival.json'),
};

async function loadAnimation(name: string): Promise<LottieAnimation> {
  const importAnimation = ANIMATION_IMPORTS[name] ?? ANIMATION_IMPORTS.springFestival!;
  const file = await importAnimation();
  // The type describes only the parts of the format that these files use and the player supports,
  // so the imported JSON needs a cast.
  return file.default as LottieAnimation;
}

/**
 * Calls `onTrigger` if the text contains the greeting of a current festival. If there is no current
 * festival, clears the audio files of greetings from the cache.
 */
export function EasterEgg({ config, contact, onDismiss }: EasterEggProps) {
  const { speed, duration, resizeMode = 'contain', style } = config.lottieConfig;
  const durationMs = duration || DEFAULT_DURATION_MS;
  const [playerSize] = useState(() => {
    const { width, height } = Dimensions.get('window');
    return { width: Math.min(width, MAX_APP_WIDTH), height: height - (style?.bottom ?? 0) };
  });
  const [animation, setAnimation] = useState<LottieAnimation>();
  const [isHidden, setIsHidden] = useState(false);
  const isGreetingOver = useGreeting(config, contact.voice?.voiceId);

  useEffect(() => {
    let isMounted = true;
    const showAnimation = async () => {
      const loaded = await loadAnimation(config.lottieSource);
      if (isMounted) setAnimation(loaded);
    };
    runInBackground(showAnimation(), { module: 'EasterEgg', operation: 'load animation' });
    return () => {
      isMounted = false;
    };
  }, [config.lottieSource]);

  useEffect(() => {
    const timer = setTimeout(() => setIsHidden(true), durationMs);
    return () => clearTimeout(timer);
  }, [durationMs]);

  const dismiss = useEffectEvent(onDismiss);
  const isOver = isHidden && isGreetingOver;
  useEffect(() => {
    if (isOver) dismiss();
  }, [isOver]);

  if (isHidden) return null;
  const fadeMs = Math.min(FADE_MS, durationMs);
  return (
    <View aria-hidden style={[StyleSheet.absoluteFill, styles.overlay]}>
      <Animated.View
        style={{
          animationName: { to: { opacity: 0 } },
          animationDelay: durationMs - fadeMs,
          animationDuration: fadeMs,
          animationFillMode: 'forwards',
        }}
      >
        {animation ? (
          <LottiePlayer
            animation={animation}
            {...playerSize}
            speed={speed || 1}
            resizeMode={resizeMode}
          />
        ) : null}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ overlay: { zIndex: 1000, elevation: 1000 } });
