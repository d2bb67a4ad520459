import { useEffect, useEffectEvent, useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import type { Contact } from '@/model';
import { COLUMN_WIDTH } from '@/ui/kit';
import { readAnimation } from './animations';
import type { EasterEggConfig } from './easterEggs';
import type { LottieAnimation } from './player/lottie';
import { LottiePlayer } from './player/LottiePlayer';
import { useGreeting } from './useGreeting';

const USUAL_MS = 4000;
const FADE_MS = 400;

interface EasterEggProps {
  config: EasterEggConfig;
  /** The role says the greeting, if it has a voice. */
  contact: Contact;
  /** Once nothing is to be seen or heard any more. */
  onDismiss: () => void;
}

/** A festival's animation over the whole chat, which rests meanwhile. */
export function EasterEgg({ config, contact, onDismiss }: EasterEggProps) {
  const { speed, duration, resizeMode = 'contain', style } = config.lottieConfig;
  const shownMs = duration || USUAL_MS;
  const [area] = useState(() => {
    const { width, height } = Dimensions.get('window');
    return { width: Math.min(width, COLUMN_WIDTH), height: height - (style?.bottom ?? 0) };
  });
  const [animation, setAnimation] = useState<LottieAnimation>();
  const [isHidden, setIsHidden] = useState(false);
  const isSaid = useGreeting(config, contact.voice?.voiceId);

  useEffect(() => {
    let isMounted = true;
    void readAnimation(config.lottieSource).then((read) => {
      if (isMounted) setAnimation(read);
    });
    return () => {
      isMounted = false;
    };
  }, [config.lottieSource]);

  useEffect(() => {
    const timer = setTimeout(setIsHidden, shownMs, true);
    return () => clearTimeout(timer);
  }, [shownMs]);

  const dismiss = useEffectEvent(onDismiss);
  const isOver = isHidden && isSaid;
  useEffect(() => {
    if (isOver) dismiss();
  }, [isOver]);

  if (isHidden) return null;
  const fadeMs = Math.min(FADE_MS, shownMs);
  return (
    <View aria-hidden style={[StyleSheet.absoluteFill, styles.above]}>
      <Animated.View
        style={{
          animationName: { to: { opacity: 0 } },
          animationDelay: shownMs - fadeMs,
          animationDuration: fadeMs,
          animationFillMode: 'forwards',
        }}
      >
        {animation ? (
          <LottiePlayer
            animation={animation}
            {...area}
            speed={speed || 1}
            resizeMode={resizeMode}
          />
        ) : null}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ above: { zIndex: 1000, elevation: 1000 } });
