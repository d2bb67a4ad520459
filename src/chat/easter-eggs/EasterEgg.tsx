import { useEffect, useEffectEvent, useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import type { Contact } from '@/model';
import { MAX_APP_WIDTH } from '@/ui/kit';
import type { EasterEggConfig } from './easterEggs';
import { LottiePlayer } from './player/LottiePlayer';
import { useLottieAnimation } from './player/useLottieAnimation';
import { usePlayFestivalGreetingOnce } from './usePlayFestivalGreetingOnce';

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

function useHasBeenMountedFor(durationMs: number): boolean {
  const [isOver, setIsOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsOver(true), durationMs);
    return () => clearTimeout(timer);
  }, [durationMs]);
  return isOver;
}

/**
 * Plays a festival's animation while the role speaks the greeting. Keep this component mounted
 * until `onDismiss` is called, because the greeting can last longer than the animation.
 */
export function EasterEgg({ config, contact, onDismiss }: EasterEggProps) {
  const { speed, duration, resizeMode = 'contain', style } = config.lottieConfig;
  const spaceBelowAnimation = style?.bottom ?? 0;
  const durationMs = duration || DEFAULT_DURATION_MS;
  const [playerSize] = useState(() => {
    const { width, height } = Dimensions.get('window');
    return { width: Math.min(width, MAX_APP_WIDTH), height: height - spaceBelowAnimation };
  });
  const animation = useLottieAnimation(config.lottieSource);
  const isGreetingOver = usePlayFestivalGreetingOnce(config, contact.voice?.voiceId);
  // Count from the mount, not from the end of the download. Otherwise, a late animation would cover
  // the role's reply.
  const isAnimationOver = useHasBeenMountedFor(durationMs);

  const dismiss = useEffectEvent(onDismiss);
  const isOver = isAnimationOver && isGreetingOver;
  useEffect(() => {
    if (isOver) dismiss();
  }, [isOver]);

  if (isAnimationOver) return null;
  const fadeMs = Math.min(FADE_MS, durationMs);
  return (
    // This view also takes all touches, so that the user cannot use the chat during the animation.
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
