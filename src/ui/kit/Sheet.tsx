import { useRef, type ReactNode } from 'react';
import { StyleSheet, type View, type ViewProps } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, { FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SheetBackdrop } from './overlay/SheetBackdrop';
import { SheetPanel } from './overlay/SheetPanel';
import { useKeyboardPadding } from './overlay/useKeyboardPadding';
import { useSheetAnimation } from './overlay/useSheetAnimation';
import { useSheetDialog } from './overlay/useSheetDialog';

/** View props, such as `className`, go to the view that contains the title and the content. */
export interface SheetProps extends ViewProps {
  /**
   * Called when the user closes the sheet. If the parent does not remove the sheet, a sheet that the
   * user has dragged off the screen slides in again.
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

/** An open bottom sheet. */
export function Sheet({
  onClose,
  title,
  'aria-label': label = title,
  customHandle,
  enablePanDownToClose: canClose = true,
  enableContentPanningGesture: canDragByContent = true,
  isInModal = false,
  children,
  ...contentProps
}: SheetProps) {
  const insets = useSafeAreaInsets();
  const keyboardPadding = useKeyboardPadding(insets.bottom);
  const closeIfAllowed = () => {
    if (canClose) onClose();
  };
  const { onLayout, createDragGesture, sheetStyle, backdropStyle } =
    useSheetAnimation(closeIfAllowed);
  const sheet = useRef<View>(null);
  const dialogProps = useSheetDialog(sheet, { label, isInModal, onRequestClose: closeIfAllowed });

  return (
    <Animated.View
      exiting={FadeOut.duration(120)}
      style={[StyleSheet.absoluteFill, styles.overlay]}
    >
      <GestureHandlerRootView style={styles.root}>
        <SheetBackdrop style={backdropStyle} onPress={canClose ? onClose : undefined} />
        <Animated.View
          pointerEvents="box-none"
          style={[styles.areaAboveKeyboard, { paddingTop: insets.top + 12 }, keyboardPadding]}
        >
          <Animated.View
            ref={sheet}
            {...dialogProps}
            tabIndex={-1}
            onLayout={onLayout}
            style={[styles.sheet, sheetStyle]}
          >
            <SheetPanel
              title={title}
              customHandle={customHandle}
              contentProps={contentProps}
              createDragGesture={createDragGesture}
              canDrag={canClose}
              canDragByContent={canDragByContent}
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
  areaAboveKeyboard: { flex: 1, justifyContent: 'flex-end' },
  sheet: { flexShrink: 1, width: '100%', maxWidth: 600, alignSelf: 'center' },
});
