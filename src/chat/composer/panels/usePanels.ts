import { use, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard, type LayoutChangeEvent } from 'react-native';
import { Easing, useSharedValue, withTiming, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useSparedSpace } from '../bar/useBottomSpace';
import { PanelHeight } from './PanelHeight';
import { whenKeyboardStands } from './whenKeyboardStands';

export type PanelKind = 'sticker' | 'action';

const MOTION = { duration: 180, easing: Easing.out(Easing.cubic) };

export interface Panels {
  /** The panel that the user has asked for. */
  requested: PanelKind | null;
  /** The panel that is drawn, also while it closes. */
  mounted: PanelKind | null;
  show: (kind: PanelKind) => void;
  close: () => void;
  /** Closes the panel once the keyboard has covered it. */
  giveWay: () => void;
  measure: (event: LayoutChangeEvent) => void;
  height: SharedValue<number>;
  /** How far the panel reaches over the room under the composer, from 0 to 1. */
  reach: SharedValue<number>;
  backdropOpacity: SharedValue<number>;
}

/**
 * The panel under the composer. It grows to the height of its content, which is remembered, so that
 * it opens again in one go. The keyboard is to go only when the panel stands behind it.
 */
export function usePanels(bottomSpace: number, closeKeyboard: () => void): Panels {
  const [requested, setRequested] = useState<PanelKind | null>(null);
  const [leaving, setLeaving] = useState<PanelKind | null>(null);
  const [isGivingWay, setIsGivingWay] = useState(false);
  const heights = useRef({ sticker: 0, action: 0 });
  const ownHeight = useSharedValue(0);
  const height = use(PanelHeight) ?? ownHeight;
  const reach = useSharedValue(0);
  const backdropOpacity = useSharedValue(0);
  const mounted = requested ?? leaving;
  const spared = useSparedSpace();

  const grow = (kind: PanelKind) => height.set(withTiming(heights.current[kind], MOTION));
  const unmount = () => setLeaving(null);
  const leave = () => {
    setRequested(null);
    setLeaving(mounted);
    backdropOpacity.set(withTiming(0, MOTION));
  };
  const fall = () => {
    setIsGivingWay(false);
    reach.set(withTiming(0, MOTION));
    height.set(
      withTiming(0, MOTION, (isDone) => {
        if (isDone) scheduleOnRN(unmount);
      }),
    );
  };
  const rise = useEffectEvent((kind: PanelKind) => {
    reach.set(withTiming(kind === 'sticker' ? 1 : 0, MOTION));
    backdropOpacity.set(withTiming(kind === 'action' ? 1 : 0, MOTION));
    const keyboard = Keyboard.isVisible() ? Keyboard.metrics()?.height : undefined;
    // Nobody sees it rise behind the keyboard, which then leaves it open.
    if (keyboard) height.set(heights.current[kind] || Math.max(0, keyboard - spared));
    else if (heights.current[kind] > 0) grow(kind);
    closeKeyboard();
  });
  // Animations do not wait for React, and would move the composer before its panel is there.
  useEffect(() => {
    if (requested) rise(requested);
  }, [requested]);
  const fallCovered = useEffectEvent(fall);
  useEffect(
    () => (isGivingWay ? whenKeyboardStands(() => fallCovered()) : undefined),
    [isGivingWay],
  );

  return {
    requested,
    mounted,
    height,
    reach,
    backdropOpacity,
    show(kind) {
      setRequested(kind);
      setIsGivingWay(false);
    },
    close() {
      if (!mounted) return;
      leave();
      fall();
    },
    giveWay() {
      if (!requested) return;
      leave();
      setIsGivingWay(true);
    },
    measure({ nativeEvent: { layout } }) {
      if (!mounted) return;
      // React Native may tell of some millionths too many, and of none the next time.
      const whole = Math.ceil(layout.height - 0.01);
      const measured = whole - (mounted === 'sticker' ? bottomSpace : 0);
      if (measured <= 0 || measured === heights.current[mounted]) return;
      heights.current[mounted] = measured;
      if (requested) grow(requested);
    },
  };
}
