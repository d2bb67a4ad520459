import { useIsFocused } from 'expo-router';
import { useLayoutEffect, useRef } from 'react';
import { View, type ViewStyle } from 'react-native';
import { DEEP_SEA_COLORS, type DeepSeaGradientBoxProps } from './bubbleFrameProps';

const gradientBoxes = new Set<HTMLElement>();
let animationFrameId = 0;

/**
 * Reads all positions before changing the styles, so that the browser calculates the layout only
 * once per frame. There are few boxes, because lists render only the rows near the screen.
 */
function updateGradientPositions(): void {
  const places = [...gradientBoxes].map((box) => [box, box.getBoundingClientRect()] as const);
  for (const [box, { left, top }] of places) {
    box.style.backgroundPosition = `${-left}px ${-top}px`;
  }
  animationFrameId = requestAnimationFrame(updateGradientPositions);
}

function keepGradientInPlace(box: HTMLElement): () => void {
  gradientBoxes.add(box);
  if (gradientBoxes.size === 1) updateGradientPositions();
  return () => {
    gradientBoxes.delete(box);
    if (gradientBoxes.size === 0) cancelAnimationFrame(animationFrameId);
  };
}

const gradientStyle = {
  backgroundImage: `linear-gradient(to bottom right, ${DEEP_SEA_COLORS.join()})`,
  backgroundSize: '100vw 100vh',
} as ViewStyle;

/**
 * A box that shows its part of a gradient over the whole window. JavaScript keeps the gradient in
 * place in every frame, because a fixed CSS background moves while an animation moves the box.
 */
export function DeepSeaGradientBox({ style, children }: DeepSeaGradientBoxProps) {
  const isFocused = useIsFocused();
  const box = useRef<View>(null);

  useLayoutEffect(() => {
    if (!isFocused) return undefined;
    // On the web, refs contain DOM elements.
    return keepGradientInPlace(box.current as unknown as HTMLElement);
  }, [isFocused]);

  return (
    <View ref={box} style={[gradientStyle, style]}>
      {children}
    </View>
  );
}
