import { useLayoutEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View, type ViewProps } from 'react-native';
import { cn } from '@/core/app';
import { useScrollEnd } from '@/ui/kit';

const WHEEL_ITEM_HEIGHT = 40;
/** Padding before the first and after the last item, so that the wheel can centre these items. */
const WHEEL_PADDING = 80;

/**
 * Returns the index of the item that is centred at a scroll offset. Beyond the ends of the wheel,
 * returns the first or the last index.
 */
export const clampIndex = (offset: number, count: number): number =>
  Math.max(0, Math.min(count - 1, Math.round(offset / WHEEL_ITEM_HEIGHT)));

interface WheelColumnProps {
  label: string;
  items: readonly number[];
  value: number;
  onChange: (item: number) => void;
  getLabel: (item: number) => string;
}

/** A wheel of numbers for touch, mouse and the arrow keys. */
export function WheelColumn({ label, items, value, onChange, getLabel }: WheelColumnProps) {
  const list = useRef<ScrollView>(null);
  const selectedIndex = Math.max(0, items.indexOf(value));
  /** The index of the centred item while the wheel turns. */
  const [scrollingIndex, setScrollingIndex] = useState<number>();
  const highlightedIndex = scrollingIndex ?? selectedIndex;
  /** The index of the item where the wheel last stopped. */
  const restingIndex = useRef(0);

  /** Turns the wheel to an item without an animation. */
  const jumpToIndex = (index: number) => {
    restingIndex.current = index;
    list.current?.scrollTo({ y: index * WHEEL_ITEM_HEIGHT, animated: false });
  };
  /** Turns the wheel to an item. When the wheel has stopped, `useScrollEnd` selects the item. */
  const turnToIndex = (index: number) =>
    list.current?.scrollTo({ y: index * WHEEL_ITEM_HEIGHT, animated: true });

  // If the parent has changed the value, or has refused the user's choice, turn the wheel to the
  // value. This must run after each render, because a refused choice does not change `value`.
  useLayoutEffect(() => {
    if (restingIndex.current !== selectedIndex) jumpToIndex(selectedIndex);
  });

  const scrollHandlers = useScrollEnd(({ y }) => {
    const index = clampIndex(y, items.length);
    restingIndex.current = index;
    setScrollingIndex(undefined);
    // If the wheel has stopped between two items, centre the nearer item.
    if (Math.abs(y - index * WHEEL_ITEM_HEIGHT) > 1) turnToIndex(index);
    const item = items[index];
    if (item !== undefined && item !== value) onChange(item);
  });

  const step = (direction: 1 | -1) => {
    const nextItem = items[selectedIndex + direction];
    if (nextItem !== undefined) onChange(nextItem);
  };

  return (
    <View
      accessible
      role="spinbutton"
      aria-label={label}
      aria-valuemin={items[0]}
      aria-valuemax={items.at(-1)}
      aria-valuenow={value}
      aria-valuetext={getLabel(value)}
      {...getAccessibleStepperProps(step)}
      className="flex-1 rounded-2xl focus-visible:-outline-offset-2"
    >
      <ScrollView
        ref={list}
        {...scrollHandlers}
        onScroll={(event) => {
          scrollHandlers.onScroll?.(event);
          setScrollingIndex(clampIndex(event.nativeEvent.contentOffset.y, items.length));
        }}
        onLayout={() => jumpToIndex(selectedIndex)}
        showsVerticalScrollIndicator={false}
        bounces={false}
        overScrollMode="never"
        decelerationRate="fast"
        snapToInterval={WHEEL_ITEM_HEIGHT}
        disableIntervalMomentum
        tabIndex={-1}
        className="web:snap-y web:snap-mandatory web:[scrollbar-width:none]"
        contentContainerStyle={{ paddingVertical: WHEEL_PADDING }}
      >
        {items.map((item, index) => (
          <Pressable
            key={item}
            aria-hidden
            tabIndex={-1}
            onPress={() => turnToIndex(index)}
            className="items-center justify-center web:snap-center"
            style={{ height: WHEEL_ITEM_HEIGHT }}
          >
            <Text
              maxFontSizeMultiplier={1.6}
              className={cn(
                'text-center text-[16px] leading-6',
                index === highlightedIndex ? 'font-medium text-text' : 'text-text/40',
              )}
            >
              {getLabel(item)}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

const STEP_BY_KEY: Partial<Record<string, 1 | -1>> = { ArrowUp: -1, ArrowDown: 1 };
const STEP_BY_ACTION: Partial<Record<string, 1 | -1>> = { decrement: -1, increment: 1 };

/**
 * Returns props for a view whose value can be changed in steps, with the arrow keys or with a
 * screen reader.
 */
function getAccessibleStepperProps(step: (direction: 1 | -1) => void): ViewProps {
  const keyProps = {
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      const direction = STEP_BY_KEY[event.key];
      if (!direction) return;
      event.preventDefault();
      step(direction);
    },
  };
  return {
    // Spread `keyProps`, because the type of the props lacks `onKeyDown`, which only browsers
    // support.
    ...keyProps,
    tabIndex: 0,
    accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
    onAccessibilityAction: ({ nativeEvent }) => {
      const direction = STEP_BY_ACTION[nativeEvent.actionName];
      if (direction) step(direction);
    },
  };
}
