import type { ReactNode, RefObject } from 'react';
import { Text, View, type ViewProps } from 'react-native';
import { GestureDetector, type PanGesture } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';

/** The gestures that drag the sheet. Each area needs a gesture of its own. */
interface SheetDragGestures {
  topEdge: PanGesture;
  title: PanGesture;
  /** Drags the sheet by its content or by the custom handle. */
  content: PanGesture;
}

interface SheetPanelProps {
  title?: string;
  customHandle?: ReactNode;
  children?: ReactNode;
  /** The props of the view that contains the title and the content. */
  contentProps: ViewProps & { ref: RefObject<View | null> };
  dragGestures: SheetDragGestures;
}

/** The visible part of a bottom sheet, with the areas by which the user can drag the sheet. */
export function SheetPanel({
  title,
  customHandle,
  children,
  contentProps: { className, style, ...contentProps },
  dragGestures,
}: SheetPanelProps) {
  const insets = useSafeAreaInsets();
  return (
    <>
      <GestureDetector gesture={dragGestures.content}>
        <View className="shrink">
          {customHandle}
          <View
            className={cn('shrink items-center rounded-t-[40px] bg-surface p-4', className)}
            style={[{ paddingBottom: insets.bottom + 10 }, style]}
            {...contentProps}
          >
            {title ? (
              <GestureDetector gesture={dragGestures.title}>
                <View className="w-full px-4 pb-4">
                  <Text
                    role="heading"
                    className="text-center text-[24px] font-bold leading-8 text-text/90"
                  >
                    {title}
                  </Text>
                </View>
              </GestureDetector>
            ) : null}
            {children}
          </View>
        </View>
      </GestureDetector>
      <GestureDetector gesture={dragGestures.topEdge}>
        <View className="absolute inset-x-0 top-0 h-4" />
      </GestureDetector>
    </>
  );
}
