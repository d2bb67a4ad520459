import { useIsFocused } from 'expo-router';
import { useLayoutEffect, useRef } from 'react';
import { View, type ViewStyle } from 'react-native';
import { DEEP_SEA, type WindowGradientProps } from './bubbleFrameProps';

const boxes = new Set<HTMLElement>();
let nextFrame = 0;

/** First all positions are read, then all are written: the browser lays the page out only once. */
function holdStill(): void {
  const places = [...boxes].map((box) => [box, box.getBoundingClientRect()] as const);
  for (const [box, { left, top }] of places) {
    box.style.backgroundPosition = `${-left}px ${-top}px`;
  }
  nextFrame = requestAnimationFrame(holdStill);
}

function follow(box: HTMLElement): () => void {
  boxes.add(box);
  if (boxes.size === 1) holdStill();
  return () => {
    boxes.delete(box);
    if (boxes.size === 0) cancelAnimationFrame(nextFrame);
  };
}

const gradient = {
  backgroundImage: `linear-gradient(to bottom right, ${DEEP_SEA.join()})`,
  backgroundSize: '100vw 100vh',
} as ViewStyle;

/**
 * One gradient lies behind the whole window, and each of these boxes is a hole through which it
 * shows. The browser's own fixed backgrounds move along with moved rows, so the box is measured.
 */
export function WindowGradientFrame({ style, children }: WindowGradientProps) {
  const isFocused = useIsFocused();
  const box = useRef<View>(null);

  useLayoutEffect(
    () => (isFocused ? follow(box.current as unknown as HTMLElement) : undefined),
    [isFocused],
  );

  return (
    <View ref={box} style={[gradient, style]}>
      {children}
    </View>
  );
}
