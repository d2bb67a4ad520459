import { useEffect, useEffectEvent, type ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

/**
 * The duration of the highlight. The element grows for 300 ms, stays enlarged for a second, and
 * shrinks for 300 ms.
 */
const HIGHLIGHT_DURATION_MS = 1600;
const GROW_END_KEYFRAME = `${(300 / HIGHLIGHT_DURATION_MS) * 100}%`;
const SHRINK_START_KEYFRAME = `${(1300 / HIGHLIGHT_DURATION_MS) * 100}%`;

const createHighlightAnimation = (normalStyle: object, highlightedStyle: object) => ({
  animationName: {
    from: normalStyle,
    [GROW_END_KEYFRAME]: highlightedStyle,
    [SHRINK_START_KEYFRAME]: highlightedStyle,
    to: normalStyle,
  },
  animationDuration: HIGHLIGHT_DURATION_MS,
  animationTimingFunction: 'ease-in-out' as const,
  animationFillMode: 'both' as const,
});

const PAGE_DIMMING_ANIMATION = createHighlightAnimation({ opacity: 0 }, { opacity: 1 });
const ENLARGE_ANIMATION = createHighlightAnimation(
  { transform: [{ scale: 1 }] },
  { transform: [{ scale: 1.05 }] },
);

export interface ElementLayout {
  x: number;
  y: number;
  width: number;
  height: number;
}

interface HighlightOverlayProps {
  /**
   * The position of the highlighted element on the page. The copy of the element is drawn there.
   */
  targetLayout: ElementLayout;
  onAnimationEnd: () => void;
  /** A copy of the highlighted element. */
  children: ReactNode;
}

/**
 * Highlights an element for a moment. Give the overlay another `key` for each element, because the
 * animation only runs when the overlay mounts.
 */
export function HighlightOverlay({
  targetLayout: { x, y, width, height },
  onAnimationEnd,
  children,
}: HighlightOverlayProps) {
  const isMotionReduced = useReducedMotion();
  const end = useEffectEvent(onAnimationEnd);
  useEffect(() => {
    const timer = setTimeout(() => end(), HIGHLIGHT_DURATION_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View aria-hidden pointerEvents="none" className="absolute inset-0 overflow-hidden">
      <Animated.View
        className="absolute inset-0 bg-black/50"
        style={isMotionReduced ? undefined : PAGE_DIMMING_ANIMATION}
      />
      <Animated.View
        className="absolute"
        style={[
          { left: x, top: y, width, height },
          isMotionReduced ? undefined : ENLARGE_ANIMATION,
        ]}
      >
        {children}
      </Animated.View>
    </View>
  );
}
