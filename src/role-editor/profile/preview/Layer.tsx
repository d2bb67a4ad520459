import { useLayoutEffect, useRef, type ComponentProps, type ReactNode } from 'react';
import type { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { isWeb } from '@/platform/device';

interface LayerProps {
  isActive: boolean;
  style: ComponentProps<typeof Animated.View>['style'];
  children: ReactNode;
}

/** One of two views that fade into each other. The one that is out takes no press and no focus. */
export function Layer({ isActive, style, children }: LayerProps) {
  const view = useRef<View>(null);
  useLayoutEffect(() => {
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
