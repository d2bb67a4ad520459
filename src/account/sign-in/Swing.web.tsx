import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { SwingProps } from './swingProps';

const SOFT = 'cubic-bezier(0.37, 0, 0.63, 1)';

/** Goes to and fro for ever, moved by the browser. Who wants no motion sees it stand still. */
export function Swing({ x = 0, y = 0, duration, isSoft = false, style, children }: SwingProps) {
  const view = useRef<View>(null);
  useEffect(() => {
    if (window.matchMedia('(prefers-reduced-motion: reduce)').matches) return undefined;
    const element = view.current as unknown as HTMLElement;
    const ends = [-1, 1].map((end) => ({ transform: `translate(${end * x}px, ${end * y}px)` }));
    const swing = element.animate(ends, {
      duration,
      easing: isSoft ? SOFT : 'linear',
      direction: 'alternate',
      iterations: Infinity,
    });
    return () => swing.cancel();
  }, [x, y, duration, isSoft]);

  const start = { transform: [{ translateX: -x }, { translateY: -y }] };
  return (
    <View ref={view} style={[style, start]}>
      {children}
    </View>
  );
}
