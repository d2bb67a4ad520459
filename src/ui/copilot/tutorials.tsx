import { useTranslation } from 'react-i18next';
import { useWindowDimensions, View } from 'react-native';
import { ThemedText } from '../kit/ThemedText';
import { useAppWidth } from '../kit/useAppWidth';
import { CopilotMomentArrow, CopilotRoleEditorArrow } from './arrows';
import type { HighlightInfo } from './copilotControls';

interface TutorialProps {
  highlightInfo: HighlightInfo;
}

/** Returns the width of the empty space on each side of the app in wide windows. */
const useAppSideMargin = () => (useWindowDimensions().width - useAppWidth()) / 2;

const TutorialText = ({ children, className }: { children: string; className?: string }) => (
  <ThemedText type="lg" color="#ffffff" className={`max-w-[250px] ${className ?? ''}`}>
    {children}
  </ThemedText>
);

export function MomentsTutorial({ highlightInfo: { y, height } }: TutorialProps) {
  const { t } = useTranslation();
  const right = useAppSideMargin() + 24;
  return (
    <View pointerEvents="none" className="absolute gap-2" style={{ top: y + height + 20, right }}>
      <View className="self-end">
        <CopilotMomentArrow />
      </View>
      <TutorialText>{t('发布动态后，角色会与你互动。角色也会发布惊喜动态哦~')}</TutorialText>
    </View>
  );
}

/**
 * Explains the control that opens the role's settings. The text is below the control, next to an
 * arrow that points up.
 */
export function EditContactTutorial({ highlightInfo: { y, width, height } }: TutorialProps) {
  const { t } = useTranslation();
  const margin = useAppSideMargin();
  return (
    <View
      pointerEvents="none"
      className="absolute flex-row items-end justify-end gap-3"
      style={{ top: y + height + 16, left: margin + 16, right: margin + width }}
    >
      <TutorialText className="-top-1.5 shrink text-right">{t('在这里调整角色设定~')}</TutorialText>
      <View className="mb-2">
        <CopilotRoleEditorArrow />
      </View>
    </View>
  );
}
