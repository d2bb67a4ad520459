import { useRef, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View, type ViewProps } from 'react-native';
import { GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, { FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { useBrowserBackButton } from './navigation/useBrowserBackButton';
import { useBackdropPress } from './overlay/useBackdropPress';
import { useDismissRequest } from './overlay/useDismissRequest';
import { useFocusTrap } from './overlay/useFocusTrap';
import { useKeyboardSpace } from './overlay/useKeyboardSpace';
import { useSheetAnimation } from './overlay/useSheetAnimation';
import { useSheetTouches } from './overlay/useSheetTouches';
import { useToastsAboveSheet } from './toasts/useToastPosition';

export interface SheetProps extends ViewProps {
  onClose: () => void;
  title?: string;
  /** Shown above the sheet, for example a handle. The user can drag the sheet by this element. */
  customHandle?: ReactNode;
  /**
   * Whether the user can close the sheet, by dragging it, or with the backdrop, the back button or
   * Escape.
   */
  enablePanDownToClose?: boolean;
  /**
   * Whether dragging the content moves the sheet. Dragging a list always scrolls the list. Dragging
   * the top edge always moves the sheet.
   */
  enableContentPanningGesture?: boolean;
  /**
   * Whether the sheet is in a modal. The modal then has the `dialog` role and shows the toasts,
   * instead of the sheet.
   */
  isInModal?: boolean;
}

/** An open bottom sheet. The owner removes it after `onClose`. */
export function Sheet({
  onClose,
  children,
  title,
  'aria-label': label = title,
  customHandle,
  className,
  enablePanDownToClose = true,
  enableContentPanningGesture = true,
  isInModal = false,
  style,
  ...content
}: SheetProps) {
  const { t } = useTranslation();
  const insets = useSafeAreaInsets();
  const sheetView = useRef<View>(null);
  const contentView = useRef<View>(null);
  const requestClose = () => {
    if (enablePanDownToClose) onClose();
  };
  const pressBackdrop = useBackdropPress(requestClose);
  const { onLayout, createDragGesture, sheetStyle, backdropStyle } = useSheetAnimation(
    enablePanDownToClose,
    onClose,
  );
  const keyboardSpace = useKeyboardSpace(insets.bottom);
  useDismissRequest(sheetView, requestClose);
  useBrowserBackButton(true, requestClose);
  useFocusTrap(sheetView);
  const { isOnList, ...touchHandlers } = useSheetTouches(sheetView, contentView);
  // Toasts must not cover the sheet, so move them to the top of the screen. In a modal, toasts are
  // always at the top.
  useToastsAboveSheet(!isInModal);

  return (
    <Animated.View
      exiting={FadeOut.duration(120)}
      style={[StyleSheet.absoluteFill, styles.overlay]}
    >
      <GestureHandlerRootView style={styles.root}>
        <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, backdropStyle]}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('关闭')}
            disabled={!enablePanDownToClose}
            tabIndex={-1}
            onPress={pressBackdrop}
            style={styles.root}
          />
        </Animated.View>
        <Animated.View
          pointerEvents="box-none"
          style={[styles.space, { paddingTop: insets.top + 12 }, keyboardSpace]}
        >
          <Animated.View
            ref={sheetView}
            role={isInModal ? undefined : 'dialog'}
            aria-modal={isInModal ? undefined : true}
            accessibilityViewIsModal
            onAccessibilityEscape={requestClose}
            aria-label={isInModal ? undefined : label}
            tabIndex={-1}
            onLayout={onLayout}
            style={[styles.sheet, sheetStyle]}
          >
            <GestureDetector gesture={createDragGesture(enableContentPanningGesture && !isOnList)}>
              <View className="shrink">
                {customHandle}
                <View
                  ref={contentView}
                  {...touchHandlers}
                  className={cn('shrink items-center rounded-t-[40px] bg-surface p-4', className)}
                  style={[{ paddingBottom: insets.bottom + 10 }, style]}
                  {...content}
                >
                  {title ? (
                    <GestureDetector gesture={createDragGesture()}>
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
            <GestureDetector gesture={createDragGesture()}>
              <View className="absolute inset-x-0 top-0 h-4" />
            </GestureDetector>
          </Animated.View>
        </Animated.View>
      </GestureHandlerRootView>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  overlay: { zIndex: 999 },
  root: { flex: 1 },
  backdrop: { backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  space: { flex: 1, justifyContent: 'flex-end' },
  sheet: { flexShrink: 1, width: '100%', maxWidth: 600, alignSelf: 'center' },
});
