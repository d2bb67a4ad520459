import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { SwingingViewProps } from './swingProps';

const SINE_EASING = 'cubic-bezier(0.37, 0, 0.63, 1)';

/**
 * Moves its children back and forth in an endless browser animation. Does not move them if the user
 * prefers reduced motion.
 */
export function SwingingView({
  x = 0,
  y = 0,
  duration,
  isEased = false,
  style,
  children,
}: SwingingViewProps) {
  const view = useRef<View>(null);
  useEffect(() => {
    if (window.matchMedia('(prefers-reduced-motion: reduce)').matches) return undefined;
    // In browsers, the ref of a view is a DOM element.
    const element = view.current as unknown as HTMLElement;
    const ends = [-1, 1].map((end) => ({ transform: `translate(${end * x}px, ${end * y}px)` }));
    const swing = element.animate(ends, {
      duration,
      easing: isEased ? SINE_EASING : 'linear',
      direction: 'alternate',
      iterations: Infinity,
      // The negative delay starts the animation halfway, with the view at its normal position.
      delay: -duration / 2,
    });
    return () => swing.cancel();
  }, [x, y, duration, isEased]);

  return (
    <View ref={view} style={style}>
      {children}
    </View>
  );
}
