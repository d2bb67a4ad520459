import { useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { Easing, useSharedValue, withTiming, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

export type PanelKind = 'sticker' | 'action';

const MOTION = { duration: 180, easing: Easing.out(Easing.cubic) };

/** Not to be seen, but more than nothing. */
const JUST_OPEN = 0.01;

export interface Panels {
  /** The panel that the user has asked for. */
  requested: PanelKind | null;
  /** The panel that is drawn, also while it closes. */
  mounted: PanelKind | null;
  show: (kind: PanelKind | null) => void;
  measure: (event: LayoutChangeEvent) => void;
  height: SharedValue<number>;
  /** How far the panel reaches over the room under the composer, from 0 to 1. */
  reach: SharedValue<number>;
  backdropOpacity: SharedValue<number>;
}

/**
 * The panel under the composer. It grows to the height of its content, which is remembered, so that
 * it opens again in one go.
 */
export function usePanels(bottomSpace: number, screenHeight?: SharedValue<number>): Panels {
  const [requested, setRequested] = useState<PanelKind | null>(null);
  const [mounted, setMounted] = useState<PanelKind | null>(null);
  const heights = useRef({ sticker: 0, action: 0 });
  const ownHeight = useSharedValue(0);
  const height = screenHeight ?? ownHeight;
  const reach = useSharedValue(0);
  const backdropOpacity = useSharedValue(0);

  const grow = (kind: PanelKind) => height.set(withTiming(heights.current[kind], MOTION));
  const unmount = () => setMounted(null);

  return {
    requested,
    mounted,
    height,
    reach,
    backdropOpacity,
    show(kind) {
      if (kind === requested) return;
      setRequested(kind);
      reach.set(withTiming(kind === 'sticker' ? 1 : 0, MOTION));
      backdropOpacity.set(withTiming(kind === 'action' ? 1 : 0, MOTION));
      if (kind) {
        setMounted(kind);
        // The composer loses its model pill now, and is not to be measured without it.
        if (height.get() === 0) height.set(JUST_OPEN);
        if (heights.current[kind] > 0) grow(kind);
        return;
      }
      height.set(
        withTiming(0, MOTION, (isDone) => {
          if (isDone) scheduleOnRN(unmount);
        }),
      );
    },
    measure({ nativeEvent: { layout } }) {
      if (!mounted) return;
      const measured = Math.ceil(layout.height) - (mounted === 'sticker' ? bottomSpace : 0);
      if (measured <= 0 || measured === heights.current[mounted]) return;
      heights.current[mounted] = measured;
      if (requested) grow(mounted);
    },
  };
}
