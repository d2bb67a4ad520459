/*
 * Draws one tutorial in a modal: a dimming layer, a copy of the highlighted control at its
 * measured place, the text for the tutorial's type, and a button that fills the modal. The order
 * of the siblings matters. The button comes last and so lies on top, where it takes the presses,
 * including those on the copied control.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { isWeb } from '@/platform/device';
import { OverlayModal } from '../kit/overlay/OverlayModal';
import type { HighlightInfo } from './copilotControls';
import { EditContactTutorial, MomentsTutorial } from './tutorials';

const TUTORIALS_BY_TYPE = { editContact: EditContactTutorial, moments: MomentsTutorial };

/** In browsers, prevents the controls in this view from getting the keyboard focus. */
const makeInert = (view: View | null): void => {
  // React also calls this ref with null when the view unmounts, hence the check. The cast is
  // needed because the type `View` does not declare `inert`.
  if (isWeb && view) (view as unknown as HTMLElement).inert = true;
};

interface CopilotOverlayProps {
  highlightInfo: HighlightInfo;
  onClose: () => void;
}

/** Dims the screen except for one control. Any press closes the tutorial. */
export function TutorialOverlay({ highlightInfo, onClose }: CopilotOverlayProps) {
  const { t } = useTranslation();
  // `x` and `y` are relative to the window, so the copy covers the real control only while the
  // modal's content starts at the window's top left corner.
  const { type, x, y, width, height, borderRadius, component } = highlightInfo;
  const Tutorial = TUTORIALS_BY_TYPE[type];
  return (
    <OverlayModal onRequestClose={onClose}>
      <View className="flex-1 bg-black/70">
        <View
          ref={makeInert}
          aria-hidden
          importantForAccessibility="no-hide-descendants"
          className="absolute items-center justify-center overflow-hidden bg-surface"
          style={{ left: x, top: y, width, height, borderRadius }}
        >
          {component}
        </View>
        <Tutorial highlightInfo={highlightInfo} />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('关闭')}
          className="absolute inset-0 cursor-default"
          onPress={onClose}
        />
      </View>
    </OverlayModal>
  );
}
