import { useState, type ReactNode } from 'react';
import { View, type AccessibilityActionEvent } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';

/** From the upper left corner, 0 to 1 in each direction. */
export interface Place {
  x: number;
  y: number;
}

interface DragAreaProps {
  label: string;
  /** What screen readers say of the present place. */
  value: { now: number; max: number; text: string };
  place: Place;
  onMove: (place: Place) => void;
  /** How far one press of an arrow key moves, 0 to 1. */
  step: number;
  /** Fills the thumb. */
  color: string;
  className: string;
  children: ReactNode;
}

const DIRECTIONS: Partial<Record<string, Place>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
  decrement: { x: -1, y: 0 },
  increment: { x: 1, y: 0 },
};

const LONG_STEP = 10;
const toShare = (value: number) => Math.min(1, Math.max(0, value));

interface KeyPress {
  key: string;
  shiftKey: boolean;
  preventDefault: () => void;
}

/** A surface with a thumb that goes where finger or mouse are, or steps with the arrow keys. */
export function DragArea({
  label,
  value,
  place,
  onMove,
  step,
  color,
  className,
  children,
}: DragAreaProps) {
  const [size, setSize] = useState({ width: 1, height: 1 });
  const follow = ({ x, y }: Place) =>
    onMove({ x: toShare(x / size.width), y: toShare(y / size.height) });
  const drag = Gesture.Pan()
    .minDistance(0)
    .runOnJS(true)
    .onBegin(follow)
    .onUpdate(follow)
    .onEnd(follow);

  const go = (name: string, distance = step) => {
    const way = DIRECTIONS[name];
    if (!way) return false;
    onMove({ x: toShare(place.x + way.x * distance), y: toShare(place.y + way.y * distance) });
    return true;
  };
  const keys = {
    onKeyDown: (event: KeyPress) => {
      if (go(event.key, event.shiftKey ? step * LONG_STEP : step)) event.preventDefault();
    },
  };

  return (
    <GestureDetector gesture={drag}>
      <View
        accessible
        role="slider"
        aria-label={label}
        aria-valuemin={0}
        aria-valuemax={value.max}
        aria-valuenow={value.now}
        aria-valuetext={value.text}
        accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
        onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) =>
          void go(nativeEvent.actionName, step * LONG_STEP)
        }
        tabIndex={0}
        {...keys}
        className={className}
        onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
      >
        {children}
        <View
          pointerEvents="none"
          className="absolute -ml-[15px] -mt-[15px] h-[30px] w-[30px] rounded-full border-4 border-white"
          style={{
            left: `${place.x * 100}%`,
            top: `${place.y * 100}%`,
            backgroundColor: color,
            boxShadow: '0 2px 6px #00000044',
          }}
        />
      </View>
    </GestureDetector>
  );
}
