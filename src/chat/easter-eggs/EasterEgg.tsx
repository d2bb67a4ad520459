import { useEffect, useEffectEvent, useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { runInBackground } from '@/core/diagnostics';
import type { Contact } from '@/model';
import { MAX_APP_WIDTH } from '@/ui/kit';
import type { EasterEggConfig } from './easterEggs';
import type { LottieAnimation } from './player/lottie';
import { LottiePlayer } from './player/LottiePlayer';
import { usePlayGreeting } from './usePlayGreeting';

const DEFAULT_DURATION_MS = 4000;
const FADE_MS = 400;

interface EasterEggProps {
  config: EasterEggConfig;
  /**
   * The role that speaks the greeting. If the role has no voice, the animation plays without sound.
   */
  contact: Contact;
  onDismiss: () => void;
}

type AnimationImport = () => Promise<{ default: unknown }>;

const importSpringFestival: AnimationImport = () =>
  import('../../../assets/animations/spring-festival.json');

/**
 * Maps names to animation files. The files are large, so the app loads them only during a festival.
 */
const ANIMATION_IMPORTS: Partial<Record<string, AnimationImport>> = {
  snow: () => import('../../../assets/animations/snow.json'),
  springFestival: importSpringFestival,
  qixiFestival: () => import('../../../assets/animations/qixi-festival.json'),
};

async function loadAnimation(name: string): Promise<LottieAnimation> {
  const importAnimation = ANIMATION_IMPORTS[name] ?? importSpringFestival;
  const file = await importAnimation();
  // The cast is needed because the type describes only the parts of the format that the player
  // supports.
  return file.default as LottieAnimation;
}

/** Returns the animation with this name, or undefined until its file is loaded. */
function useLottieAnimation(name: string): LottieAnimation | undefined {
  const [animation, setAnimation] = useState<LottieAnimation>();
  useEffect(() => {
    let isMounted = true;
    const load = async () => {
      const loaded = await loadAnimation(name);
      if (isMounted) setAnimation(loaded);
    };
    runInBackground(load(), { module: 'EasterEgg', operation: 'load animation' });
    return () => {
      isMounted = false;
    };
  }, [name]);
  return animation;
}

/**
 * Plays the animation of a festival in front of the chat, while the role speaks the festival's
 * greeting. Calls `onDismiss` when the animation and the greeting have ended.
 */
export function EasterEgg({ config, contact, onDismiss }: EasterEggProps) {
  const { speed, duration, resizeMode = 'contain', style } = config.lottieConfig;
  const durationMs = duration || DEFAULT_DURATION_MS;
  const [playerSize] = useState(() => {
    const { width, height } = Dimensions.get('window');
    return { width: Math.min(width, MAX_APP_WIDTH), height: height - (style?.bottom ?? 0) };
  });
  const animation = useLottieAnimation(config.lottieSource);
  const [isHidden, setIsHidden] = useState(false);
  const isGreetingOver = usePlayGreeting(config, contact.voice?.voiceId);

  // Start this timer before the animation is loaded, so that a slow download shortens the
  // animation. Otherwise the animation would still play when the user reads the reply.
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
