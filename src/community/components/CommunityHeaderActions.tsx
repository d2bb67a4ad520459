import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { CommunityHeaderButton } from './CommunityHeaderButton';
import { CommunityMoreIcon, CommunityRefreshIcon, CommunitySettingsIcon } from './communityIcons';
import { showContentGeneratingToast } from './showContentGeneratingToast';
import { useNavigateOnce } from './useNavigateOnce';

const DOUBLE_PRESS_MS = 500;

export interface CommunityHeaderActionsProps {
  /** Asks the AI for new posts. */
  onRefresh?: () => void;
  /**
   * Whether the AI is generating posts or comments. If so, a press on the refresh button only shows
   * a toast.
   */
  refreshing?: boolean;
  onSettings?: () => void;
  onMore?: () => void;
}

/**
 * Returns the `onPress` handler of the refresh button. If `isGenerating` is true, a press only
 * shows a toast. Otherwise, the second press of a double press is ignored.
 */
function useRefreshHandler(isGenerating: boolean, onRefresh?: () => void): () => void {
  const lastPressAt = useRef(-Infinity);
  return () => {
    if (isGenerating) {
      showContentGeneratingToast();
      return;
    }
    const now = performance.now();
    if (now - lastPressAt.current < DOUBLE_PRESS_MS) return;
    lastPressAt.current = now;
    onRefresh?.();
  };
}

/** The buttons on the right side of a community header. Shows a button for each given callback. */
export function CommunityHeaderActions({
  onRefresh,
  refreshing = false,
  onSettings,
  onMore,
  color,
}: CommunityHeaderActionsProps & { color: string }) {
  const { t } = useTranslation();
  const refresh = useRefreshHandler(refreshing, onRefresh);
  const navigateOnce = useNavigateOnce();
  return (
    <View pointerEvents="box-none" className="flex-row gap-2.5">
      {onRefresh ? (
        <CommunityHeaderButton accessibilityLabel={t('刷新社群动态')} onPress={refresh}>
          <CommunityRefreshIcon color={color} />
        </CommunityHeaderButton>
      ) : null}
      {onSettings ? (
        <CommunityHeaderButton
          accessibilityLabel={t('社群设置')}
          onPress={() => navigateOnce(onSettings)}
        >
          <CommunitySettingsIcon color={color} />
        </CommunityHeaderButton>
      ) : null}
      {onMore ? (
        <CommunityHeaderButton accessibilityLabel={t('更多')} onPress={onMore}>
          <CommunityMoreIcon color={color} />
        </CommunityHeaderButton>
      ) : null}
    </View>
  );
}
