import { useState } from 'react';
import { View, type GestureResponderEvent } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import type { SheetContentDragAreaProps } from './sheetContentDragAreaProps';

/** The properties of native views that this file needs, named as in a browser's `Element`. */
type NativeElement = Pick<Element, 'tagName' | 'scrollHeight' | 'clientHeight'> & {
  parentElement: NativeElement | null;
};

/** Whether the touched view is in a list or text that can scroll vertically. */
function isInScrollView(touched: NativeElement): boolean {
  for (let view: NativeElement | null = touched; view; view = view.parentElement) {
    // The name of the native view, such as `RN:ScrollView`.
    const { tagName, scrollHeight, clientHeight } = view;
    if (tagName.includes('ScrollView') && scrollHeight > clientHeight + 1) return true;
  }
  return false;
}

/**
 * Lets the user drag a sheet by its content. A drag on a scrollable list scrolls the list instead.
 */
export function SheetContentDragArea({
  createDragGesture,
  canDrag,
  children,
}: SheetContentDragAreaProps) {
  const [isFingerOnList, setIsFingerOnList] = useState(false);
  const handleTouchStart = (event: GestureResponderEvent) => {
    // React Native's types do not describe the properties of the touched view.
    const touched = event.target as unknown as NativeElement;
    setIsFingerOnList(isInScrollView(touched));
  };
  // Turn the gesture on again when the finger lifts, because it must be on before the next touch
  // begins.
  const handleTouchEnd = () => setIsFingerOnList(false);
  return (
    <GestureDetector gesture={createDragGesture(canDrag && !isFingerOnList)}>
      <View
        className="shrink"
        onTouchStart={handleTouchStart}
        onTouchEnd={handleTouchEnd}
        onTouchCancel={handleTouchEnd}
      >
        {children}
      </View>
    </GestureDetector>
  );
}
