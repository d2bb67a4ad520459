import { useState, type ReactNode } from 'react';
import { View, type AccessibilityActionEvent } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';

/**
 * The position of the thumb, as fractions of the area's width and height. (0, 0) is the top left
 * corner, and (1, 1) is the bottom right corner.
 */
export interface ThumbPosition {
  x: number;
  y: number;
}

interface DragAreaProps {
  label: string;
  /** The value that screen readers announce. */
  value: { now: number; max: number; text: string };
  position: ThumbPosition;
  onMove: (position: ThumbPosition) => void;
  /** The distance that an arrow key moves the thumb, as a fraction of the area's size. */
  step: number;
  color: string;
  className: string;
  children: ReactNode;
}

interface ThumbDirection {
  x: -1 | 0 | 1;
  y: -1 | 0 | 1;
}

const DIRECTION_LEFT: ThumbDirection = { x: -1, y: 0 };
const DIRECTION_RIGHT: ThumbDirection = { x: 1, y: 0 };

const KEY_DIRECTIONS: Partial<Record<string, ThumbDirection>> = {
  ArrowLeft: DIRECTION_LEFT,
  ArrowRight: DIRECTION_RIGHT,
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};
/**
 * The two actions that screen readers offer for a slider. They only move the thumb sideways. Users
 * of screen readers can enter all other colours as text (`HexField`).
 */
const ACCESSIBILITY_ACTION_DIRECTIONS: Partial<Record<string, ThumbDirection>> = {
  decrement: DIRECTION_LEFT,
  increment: DIRECTION_RIGHT,
};

/** With the Shift key or a screen reader, the thumb moves by `step` times this factor. */
const LARGE_STEP_FACTOR = 10;
const clampToFraction = (value: number) => Math.min(1, Math.max(0, value));

interface KeyPressEvent {
  key: string;
  shiftKey: boolean;
  preventDefault: () => void;
}

/** An area with a thumb. The user moves the thumb by dragging or with the arrow keys. */
export function DragArea({
  label,
  value,
  position,
  onMove,
  step,
  color,
  className,
  children,
}: DragAreaProps) {
  /** Undefined until the first layout. */
  const [size, setSize] = useState<{ width: number; height: number }>();
  /** Moves the thumb to the touched position. `x` and `y` are in points. */
  const moveToTouch = ({ x, y }: { x: number; y: number }) => {
    if (!size) return;
    onMove({ x: clampToFraction(x / size.width), y: clampToFraction(y / size.height) });
  };
  const drag = Gesture.Pan()
    .minDistance(0)
    .runOnJS(true)
    .onBegin(moveToTouch)
    .onUpdate(moveToTouch)
    .onEnd(moveToTouch);

  const moveThumb = (direction: ThumbDirection, distance: number) =>
    onMove({
      x: clampToFraction(position.x + direction.x * distance),
      y: clampToFraction(position.y + direction.y * distance),
    });
  // Pass `onKeyDown` in an object, because React Native's types lack this property, although
  // browsers support it.
  const keyboardProps = {
    onKeyDown: (event: KeyPressEvent) => {
      const direction = KEY_DIRECTIONS[event.key];
      if (!direction) return;
      moveThumb(direction, event.shiftKey ? step * LARGE_STEP_FACTOR : step);
      // Prevent the arrow key from scrolling the page as well.
      event.preventDefault();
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
        onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) => {
          const direction = ACCESSIBILITY_ACTION_DIRECTIONS[nativeEvent.actionName];
          if (direction) moveThumb(direction, step * LARGE_STEP_FACTOR);
        }}
        tabIndex={0}
        {...keyboardProps}
        className={className}
        onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
      >
        {children}
        <View
          pointerEvents="none"
          className="absolute -ml-[15px] -mt-[15px] h-[30px] w-[30px] rounded-full border-4 border-white"
          style={{
            left: `${position.x * 100}%`,
            top: `${position.y * 100}%`,
            backgroundColor: color,
            boxShadow: '0 2px 6px #00000044',
          }}
        />
      </View>
    </GestureDetector>
  );
}
