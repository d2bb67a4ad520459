import { useEffect, useEffectEvent, type ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

/** The copy grows for 300 ms, stays for a second, and shrinks for 300 ms. */
const LENGTH_MS = 1600;
const GROWN = `${(300 / LENGTH_MS) * 100}%`;
const RESTED = `${(1300 / LENGTH_MS) * 100}%`;

const through = (rest: object, grown: object) => ({
  animationName: { from: rest, [GROWN]: grown, [RESTED]: grown, to: rest },
  animationDuration: LENGTH_MS,
  animationTimingFunction: 'ease-in-out' as const,
  animationFillMode: 'both' as const,
});

const DIMMED = through({ opacity: 0 }, { opacity: 1 });
const RAISED = through({ transform: [{ scale: 1 }] }, { transform: [{ scale: 1.05 }] });

export interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

interface HighlightOverlayProps {
  /** The position of the original element on the page. */
  targetLayout: Place;
  onAnimationEnd: () => void;
  /** A copy of the highlighted element. */
  children: ReactNode;
}

/**
 * Highlights an element for a moment: dims the page, and enlarges a copy of the element. Touches
 * pass through.
 */
export function HighlightOverlay({
  targetLayout: { x, y, width, height },
  onAnimationEnd,
  children,
}: HighlightOverlayProps) {
  const isStill = useReducedMotion();
  const end = useEffectEvent(onAnimationEnd);
  useEffect(() => {
    const timer = setTimeout(() => end(), LENGTH_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View aria-hidden pointerEvents="none" className="absolute inset-0 overflow-hidden">
      <Animated.View
        className="absolute inset-0 bg-black/50"
        style={isStill ? undefined : DIMMED}
      />
      <Animated.View
        className="absolute"
        style={[{ left: x, top: y, width, height }, isStill ? undefined : RAISED]}
      >
        {children}
      </Animated.View>
    </View>
  );
}
