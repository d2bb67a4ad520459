import { useLayoutEffect, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { isAtStart, placeFrom, type CropBounds, type CropPlace } from './cropPlace';

/** What the fingers have done since they came down. */
interface Fingers {
  zoom: number;
  x: number;
  y: number;
}

const STILL: Fingers = { zoom: 1, x: 0, y: 0 };

const startOf = ({ minScale }: CropBounds): CropPlace => ({ scale: minScale, x: 0, y: 0 });

/**
 * Moves and zooms a picture under its frame. Fingers do so beside the animation, without waiting
 * for the rest of the app.
 */
export function useCropPlace(bounds: CropBounds) {
  const limits = useSharedValue(bounds);
  const place = useSharedValue(startOf(bounds));
  const from = useSharedValue(startOf(bounds));
  const fingers = useSharedValue(STILL);
  /** What the fingers had done when the last of them came down. */
  const before = useSharedValue(STILL);

  const layout = JSON.stringify(bounds);
  /** The layout in which the picture was moved away from its start. */
  const [movedLayout, setMovedLayout] = useState<string>();

  const restore = () => {
    place.set(startOf(bounds));
    setMovedLayout(undefined);
  };
  useLayoutEffect(() => {
    const laidOut = JSON.parse(layout) as CropBounds;
    limits.set(laidOut);
    place.set(startOf(laidOut));
    from.set(startOf(laidOut));
  }, [layout, limits, place, from]);

  const settle = () => setMovedLayout(isAtStart(place.get(), bounds.minScale) ? undefined : layout);

  const begin = (own: Partial<Fingers>) => {
    'worklet';
    // The other gesture may be under way, and goes on from here too.
    fingers.set({ ...fingers.get(), ...own });
    before.set(fingers.get());
    from.set(place.get());
  };
  const follow = (own: Partial<Fingers>) => {
    'worklet';
    const now = { ...fingers.get(), ...own };
    fingers.set(now);
    const { zoom, x, y } = before.get();
    place.set(placeFrom(from.get(), now.zoom / zoom, { x: now.x - x, y: now.y - y }, limits.get()));
  };

  const pan = Gesture.Pan()
    .averageTouches(true)
    .onStart(() => begin({ x: 0, y: 0 }))
    .onUpdate(({ translationX, translationY }) => follow({ x: translationX, y: translationY }))
    .onEnd(() => scheduleOnRN(settle));
  const pinch = Gesture.Pinch()
    .onStart(() => begin({ zoom: 1 }))
    .onUpdate(({ scale }) => follow({ zoom: scale }))
    .onEnd(() => scheduleOnRN(settle));

  const imageStyle = useAnimatedStyle(() => ({
    transform: [
      { translateX: place.get().x },
      { translateY: place.get().y },
      { scale: place.get().scale },
    ],
  }));

  return {
    gesture: Gesture.Simultaneous(pan, pinch),
    imageStyle,
    getPlace: () => place.get(),
    isMoved: movedLayout === layout,
    restore,
    /** For those who have no fingers on the picture. */
    nudge: (zoom: number, x: number, y: number) => {
      place.set(placeFrom(place.get(), zoom, { x, y }, limits.get()));
      settle();
    },
  };
}
