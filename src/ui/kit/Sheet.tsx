import { useRef, type ReactNode, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View, type ViewProps } from 'react-native';
import {
  GestureDetector,
  GestureHandlerRootView,
  type PanGesture,
} from 'react-native-gesture-handler';
import Animated, { FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { useBrowserBackButton } from './navigation/useBrowserBackButton';
import { useBackdropPress } from './overlay/useBackdropPress';
import { useDismissByKey } from './overlay/useDismissByKey';
import { useFocusTrap } from './overlay/useFocusTrap';
import { useKeyboardSpace } from './overlay/useKeyboardSpace';
import { useSheetAnimation } from './overlay/useSheetAnimation';
import { useSheetTouches } from './overlay/useSheetTouches';
import { useToastsAboveSheet } from './toasts/useToastPosition';

export interface SheetProps extends ViewProps {
  onClose: () => void;
  title?: string;
  /** Shown above the sheet. Usually a handle by which the user can drag the sheet. */
  customHandle?: ReactNode;
  /**
   * Whether the user can close the sheet, by dragging it, or with the backdrop, the back button or
   * Escape.
   */
  enablePanDownToClose?: boolean;
  /**
   * Whether the user can move the sheet by dragging its content. Lists always scroll instead. The
   * top edge always moves the sheet.
   */
  enableContentPanningGesture?: boolean;
  /**
   * Whether the sheet is inside a modal. If so, the sheet does not set the `dialog` role, because
   * the modal has it, and does not move toasts, because modals show them at the top.
   */
  isInModal?: boolean;
}

interface SheetBackdropProps {
  style: ReturnType<typeof useSheetAnimation>['backdropStyle'];
  canClose: boolean;
  onPress: () => void;
}

/** Dims the screen behind the sheet. */
function SheetBackdrop({ style, canClose, onPress }: SheetBackdropProps) {
  const { t } = useTranslation();
  return (
    <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, style]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        disabled={!canClose}
        tabIndex={-1}
        onPress={useBackdropPress(onPress)}
        style={styles.root}
      />
    </Animated.View>
  );
}

/** The title, by which the user can drag the sheet. */
const SheetTitle = ({ title, gesture }: { title: string; gesture: PanGesture }) => (
  <GestureDetector gesture={gesture}>
    <View className="w-full px-4 pb-4">
      <Text role="heading" className="text-center text-[24px] font-bold leading-8 text-text/90">
        {title}
      </Text>
    </View>
  </GestureDetector>
);

interface SheetPanelProps extends Pick<SheetProps, 'title' | 'customHandle' | 'children'> {
  /** The props of the view that contains the title and the content. */
  contentProps: ViewProps & { ref: RefObject<View | null> };
  /** Whether the user can drag the sheet by its content. */
  canDragContent: boolean;
  createDragGesture: ReturnType<typeof useSheetAnimation>['createDragGesture'];
}

/** The visible part of the sheet, with the areas by which the user can drag the sheet. */
function SheetPanel({
  title,
  customHandle,
  children,
  contentProps: { className, style, ...contentProps },
  canDragContent,
  createDragGesture,
}: SheetPanelProps) {
  const insets = useSafeAreaInsets();
  return (
    <>
      <GestureDetector gesture={createDragGesture(canDragContent)}>
        <View className="shrink">
          {customHandle}
          <View
            className={cn('shrink items-center rounded-t-[40px] bg-surface p-4', className)}
            style={[{ paddingBottom: insets.bottom + 10 }, style]}
            {...contentProps}
          >
            {title ? <SheetTitle title={title} gesture={createDragGesture()} /> : null}
            {children}
          </View>
        </View>
      </GestureDetector>
      {/* The top edge, which also moves the sheet if the content does not. */}
      <GestureDetector gesture={createDragGesture()}>
        <View className="absolute inset-x-0 top-0 h-4" />
      </GestureDetector>
    </>
  );
}

/**
 * Makes the sheet behave like a dialog: it keeps the keyboard focus, and Escape and the back button
 * close it. Returns the sheet's props for screen readers.
 */
function useSheetDialog(
  sheetView: RefObject<View | null>,
  requestClose: () => void,
  { isInModal, label }: { isInModal: boolean; label?: string },
): ViewProps {
  useDismissByKey(sheetView, requestClose);
  useBrowserBackButton(true, requestClose);
  useFocusTrap(sheetView);
  // Toasts must not cover the sheet, so move them to the top of the screen. In a modal, toasts are
  // always at the top.
  useToastsAboveSheet(!isInModal);
  // If the sheet is in a modal, the modal already has the `dialog` role.
  return isInModal ? {} : { role: 'dialog', 'aria-modal': true, 'aria-label': label };
}

/**
 * An open bottom sheet. `onClose` must remove it. The user can drag the sheet by its top edge and
 * its title. Unless `enableContentPanningGesture` is false, the user can also drag the custom
 * handle and the content, except lists.
 */
export function Sheet({
  onClose,
  children,
  title,
  'aria-label': label = title,
  customHandle,
  enablePanDownToClose: canClose = true,
  enableContentPanningGesture = true,
  isInModal = false,
  ...contentProps
}: SheetProps) {
  const insets = useSafeAreaInsets();
  const sheetView = useRef<View>(null);
  const contentView = useRef<View>(null);
  const requestClose = () => {
    if (canClose) onClose();
  };
  const { onLayout, createDragGesture, sheetStyle, backdropStyle } = useSheetAnimation(
    canClose,
    onClose,
  );
  const keyboardSpace = useKeyboardSpace(insets.bottom);
  const dialogProps = useSheetDialog(sheetView, requestClose, { isInModal, label });
  const { isOnList, ...touchHandlers } = useSheetTouches(sheetView, contentView);

  return (
    <Animated.View
      exiting={FadeOut.duration(120)}
      style={[StyleSheet.absoluteFill, styles.overlay]}
    >
      <GestureHandlerRootView style={styles.root}>
        <SheetBackdrop style={backdropStyle} canClose={canClose} onPress={requestClose} />
        <Animated.View
          pointerEvents="box-none"
          style={[styles.space, { paddingTop: insets.top + 12 }, keyboardSpace]}
        >
          <Animated.View
            ref={sheetView}
            {...dialogProps}
            accessibilityViewIsModal
            onAccessibilityEscape={requestClose}
            tabIndex={-1}
            onLayout={onLayout}
            style={[styles.sheet, sheetStyle]}
          >
            <SheetPanel
              title={title}
              customHandle={customHandle}
              contentProps={{ ref: contentView, ...touchHandlers, ...contentProps }}
              canDragContent={enableContentPanningGesture && !isOnList}
              createDragGesture={createDragGesture}
            >
              {children}
            </SheetPanel>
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
