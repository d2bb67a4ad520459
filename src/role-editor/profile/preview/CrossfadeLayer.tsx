import { useLayoutEffect, useRef, type ComponentProps, type ReactNode } from 'react';
import type { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { isWeb } from '@/platform/device';

interface CrossfadeLayerProps {
  isActive: boolean;
  style: ComponentProps<typeof Animated.View>['style'];
  children: ReactNode;
}

/**
 * A view that fades in while another view fades out, or the reverse. While the view is hidden, it
 * ignores touches and cannot be focused.
 */
export function CrossfadeLayer({ isActive, style, children }: CrossfadeLayerProps) {
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    // In browsers, the ref contains the DOM element, whose property `inert` keeps the focus out of
    // a hidden view.
    if (isWeb) (view.current as unknown as HTMLElement).inert = !isActive;
  }, [isActive]);
  return (
    <Animated.View
      ref={view}
      aria-hidden={!isActive}
      pointerEvents={isActive ? 'box-none' : 'none'}
      style={style}
    >
      {children}
    </Animated.View>
  );
}
