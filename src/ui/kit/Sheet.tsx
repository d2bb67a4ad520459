import { useRef, type ReactNode, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, type View, type ViewProps } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, { FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useBrowserBackButton } from './navigation/useBrowserBackButton';
import { SheetPanel } from './overlay/SheetPanel';
import { useBackdropPress } from './overlay/useBackdropPress';
import { useDismissOnEscapeOrBackButton } from './overlay/useDismissOnEscapeOrBackButton';
import { useFocusTrapInBrowsers } from './overlay/useFocusTrapInBrowsers';
import { useKeyboardPadding } from './overlay/useKeyboardPadding';
import { useSheetAnimation } from './overlay/useSheetAnimation';
import { useSheetContentDragHandling } from './overlay/useSheetContentDragHandling';
import { useMoveToastsToTop } from './toasts/useToastPosition';

/** Events that the sheet handles itself, to decide whether a drag moves the sheet or scrolls a list. */
type TouchEventName = 'onTouchStart' | 'onTouchEnd' | 'onTouchCancel';

/** View props, such as `className`, go to the view that contains the title and the content. */
export interface SheetProps extends Omit<ViewProps, TouchEventName> {
  /**
   * Must remove the sheet immediately. Otherwise, a sheet that the user has dragged off the screen
   * slides in again.
   */
  onClose: () => void;
  title?: string;
  /** The label for screen readers. By default, the title. */
  'aria-label'?: string;
  /** Shown above the sheet. Usually a handle by which the user can drag the sheet. */
  customHandle?: ReactNode;
  /**
   * Whether the user can close the sheet at all: by a drag, the backdrop, the back button or Escape.
   */
  enablePanDownToClose?: boolean;
  /**
   * Whether the user can drag the sheet by its content, not only by its top edge and its title.
   * Lists in the sheet still scroll.
   */
  enableContentPanningGesture?: boolean;
  /**
   * Whether the sheet is inside a modal. The modal then already has the `dialog` role and the
   * label, and shows toasts at the top, where they do not cover the sheet.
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
  const pressBackdrop = useBackdropPress(onPress);
  return (
    <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, style]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        disabled={!canClose}
        tabIndex={-1}
        onPress={pressBackdrop}
        style={styles.root}
      />
    </Animated.View>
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
  useDismissOnEscapeOrBackButton(sheetView, requestClose);
  useBrowserBackButton(true, requestClose);
  useFocusTrapInBrowsers(sheetView);
  // If the sheet is not in a modal, toasts would cover the sheet, so move them to the top of the
  // screen. In modals, toasts are always at the top.
  useMoveToastsToTop(!isInModal);
  return isInModal ? {} : { role: 'dialog', 'aria-modal': true, 'aria-label': label };
}

/**
 * An open bottom sheet. The user can drag the sheet by its top edge, its title and, by default, its
 * content.
 */
export function Sheet({
  onClose,
  title,
  'aria-label': label = title,
  children,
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
  const { onLayout, createDragGesture, sheetStyle, backdropStyle } = useSheetAnimation(onClose);
  const keyboardSpace = useKeyboardPadding(insets.bottom);
  const dialogProps = useSheetDialog(sheetView, requestClose, { isInModal, label });
  const { isOnList, ...touchHandlers } = useSheetContentDragHandling(sheetView, contentView);
  // Each area needs a gesture object of its own, even if the gestures are equal.
  const dragGestures = {
    topEdge: createDragGesture(canClose),
    title: createDragGesture(canClose),
    content: createDragGesture(canClose && enableContentPanningGesture && !isOnList),
  };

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
              dragGestures={dragGestures}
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
