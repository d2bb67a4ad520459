import { useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import {
  Easing,
  useSharedValue,
  withDelay,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { isWeb } from '@/platform/device';
import { useKeyboardHeight } from './useKeyboardHeight';

export type PanelKind = 'sticker' | 'action';

const MOTION = { duration: 180, easing: Easing.out(Easing.cubic) };

/** Not to be seen, but more than nothing. */
const JUST_OPEN = 0.01;

/** By then the keyboard stands. That of a browser comes at once. */
const KEYBOARD_MS = isWeb ? 0 : 400;

export interface Panels {
  /** The panel that the user has asked for. */
  requested: PanelKind | null;
  /** The panel that is drawn, also while it closes. */
  mounted: PanelKind | null;
  /** One that makes room for the keyboard stays until that has covered it. */
  show: (kind: PanelKind | null, makesRoom?: boolean) => void;
  measure: (event: LayoutChangeEvent) => void;
  /** Also of what the keyboard covers of it. */
  height: SharedValue<number>;
  keyboard: SharedValue<number>;
  /** How far the panel reaches over the room under the composer, from 0 to 1. */
  reach: SharedValue<number>;
  backdropOpacity: SharedValue<number>;
}

/**
 * The panel under the composer. It grows to the height of its content, which is remembered, so that
 * it opens again in one go. The keyboard rises over it: what stands above keeps its place while one
 * follows the other.
 */
export function usePanels(bottomSpace: number, screenHeight?: SharedValue<number>): Panels {
  const [requested, setRequested] = useState<PanelKind | null>(null);
  const [mounted, setMounted] = useState<PanelKind | null>(null);
  const heights = useRef({ sticker: 0, action: 0 });
  const ownHeight = useSharedValue(0);
  const height = screenHeight ?? ownHeight;
  const keyboard = useKeyboardHeight();
  const reach = useSharedValue(0);
  const backdropOpacity = useSharedValue(0);

  const grow = (kind: PanelKind) => height.set(withTiming(heights.current[kind], MOTION));
  const unmount = () => setMounted(null);

  return {
    requested,
    mounted,
    height,
    keyboard,
    reach,
    backdropOpacity,
    show(kind, makesRoom = false) {
      if (kind === requested) return;
      setRequested(kind);
      reach.set(withTiming(kind === 'sticker' ? 1 : 0, MOTION));
      backdropOpacity.set(withTiming(kind === 'action' ? 1 : 0, MOTION));
      if (kind) {
        setMounted(kind);
        // The composer loses its model pill now, and is not to be measured without it.
        const least = Math.max(JUST_OPEN, -keyboard.get());
        if (height.get() < least) height.set(least);
        if (heights.current[kind] > 0) grow(kind);
        return;
      }
      const fall = withTiming(0, MOTION, (isDone) => {
        if (isDone) scheduleOnRN(unmount);
      });
      height.set(makesRoom ? withDelay(KEYBOARD_MS, fall) : fall);
    },
    measure({ nativeEvent: { layout } }) {
      if (!mounted) return;
      // React Native may tell of some millionths too many, and of none the next time.
      const whole = Math.ceil(layout.height - 0.01);
      const measured = whole - (mounted === 'sticker' ? bottomSpace : 0);
      if (measured <= 0 || measured === heights.current[mounted]) return;
      heights.current[mounted] = measured;
      if (requested) grow(mounted);
    },
  };
}
