import type { ReactNode } from 'react';
import { Text, View, type ViewProps } from 'react-native';
import { GestureDetector, type PanGesture } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { SheetContentDragArea } from './SheetContentDragArea';

interface SheetPanelProps {
  title?: string;
  customHandle?: ReactNode;
  children?: ReactNode;
  /** The props of the view that contains the title and the content. */
  contentProps: ViewProps;
  /** Creates a gesture that drags the sheet. Each `GestureDetector` needs its own gesture. */
  createDragGesture: (isEnabled: boolean) => PanGesture;
  canDrag: boolean;
  /**
   * Whether the user can drag the sheet by its content and `customHandle`, and not only by its
   * title and top edge.
   */
  canDragByContent: boolean;
}

export function SheetPanel({
  title,
  customHandle,
  children,
  contentProps: { className, style, ...contentProps },
  createDragGesture,
  canDrag,
  canDragByContent,
}: SheetPanelProps) {
  const insets = useSafeAreaInsets();
  return (
    <>
      <SheetContentDragArea
        createDragGesture={createDragGesture}
        canDrag={canDrag && canDragByContent}
      >
        {customHandle}
        <View
          className={cn('shrink items-center rounded-t-[40px] bg-surface p-4', className)}
          style={[{ paddingBottom: insets.bottom + 10 }, style]}
          {...contentProps}
        >
          {title ? (
            <GestureDetector gesture={createDragGesture(canDrag)}>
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
      </SheetContentDragArea>
      <GestureDetector gesture={createDragGesture(canDrag)}>
        <View className="absolute inset-x-0 top-0 h-4" />
      </GestureDetector>
    </>
  );
}
