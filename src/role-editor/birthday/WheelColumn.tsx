import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { useScrollEnd } from '@/ui/kit';
import { getAccessibleStepperProps } from './getAccessibleStepperProps';

const WHEEL_HEIGHT = 200;
export const WHEEL_ITEM_HEIGHT = 40;
/** Padding before the first and after the last item, so that the wheel can centre these items. */
export const WHEEL_PADDING = (WHEEL_HEIGHT - WHEEL_ITEM_HEIGHT) / 2;

/**
 * Returns the index of the item that is centred at a scroll offset. Beyond the ends of the wheel,
 * returns the first or the last index.
 */
export const clampIndex = (offset: number, count: number): number =>
  Math.max(0, Math.min(count - 1, Math.round(offset / WHEEL_ITEM_HEIGHT)));

interface WheelColumnProps {
  label: string;
  items: readonly number[];
  /** The selected item, which must be one of `items`. */
  value: number;
  onChange: (item: number) => void;
  getLabel: (item: number) => string;
}

/**
 * A wheel of numbers for touch, mouse and the arrow keys. While the wheel turns, `onChange` is
 * called for each item that reaches the centre. The caller must immediately pass that item as
 * `value`.
 */
export function WheelColumn({ label, items, value, onChange, getLabel }: WheelColumnProps) {
  const list = useRef<ScrollView>(null);
  const selectedIndex = items.indexOf(value);
  /** The index of the item at the centre, according to the last scroll event. */
  const centredIndex = useRef(0);

  const turnToIndex = (index: number, { animated }: { animated: boolean }) =>
    list.current?.scrollTo({ y: index * WHEEL_ITEM_HEIGHT, animated });

  // If something other than the wheel has changed `value`, such as an arrow key, turn the wheel.
  const followValue = useEffectEvent(() => {
    if (centredIndex.current !== selectedIndex) turnToIndex(selectedIndex, { animated: false });
  });
  useLayoutEffect(() => {
    followValue();
  }, [selectedIndex]);

  const selectCentredItem = (offset: number) => {
    // Browsers report the last scroll event late, even if the wheel has unmounted in the meantime.
    // The offset is then 0.
    if (!list.current) return;
    centredIndex.current = clampIndex(offset, items.length);
    const item = items[centredIndex.current];
    if (item !== undefined && item !== value) onChange(item);
  };
  const scrollEndProps = useScrollEnd(({ y }) => {
    const index = clampIndex(y, items.length);
    const isBetweenItems = Math.abs(y - index * WHEEL_ITEM_HEIGHT) > 1;
    if (isBetweenItems) turnToIndex(index, { animated: true });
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
      style={{ height: WHEEL_HEIGHT }}
    >
      <ScrollView
        ref={list}
        {...scrollEndProps}
        onScroll={(event) => {
          scrollEndProps.onScroll?.(event);
          selectCentredItem(event.nativeEvent.contentOffset.y);
        }}
        // Phones ignore `scrollTo` before the layout.
        onLayout={() => turnToIndex(selectedIndex, { animated: false })}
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
            onPress={() => turnToIndex(index, { animated: true })}
            className="items-center justify-center web:snap-center"
            style={{ height: WHEEL_ITEM_HEIGHT }}
          >
            <Text
              maxFontSizeMultiplier={1.6}
              className={cn(
                'text-center text-[16px] leading-6',
                index === selectedIndex ? 'font-medium text-text' : 'text-text/40',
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
