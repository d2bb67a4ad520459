import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { goBackOrToTabs, ProgressiveBlurBackdrop } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { rgbToHex, useTheme } from '@/ui/theme';
import {
  CommunityBackIcon,
  CommunityMoreIcon,
  CommunityRefreshIcon,
  CommunitySettingsIcon,
} from './communityIcons';
import { CommunityHeaderButton } from './CommunityHeaderButton';
import { showContentGeneratingToast } from './showContentGeneratingToast';
import { HEADER_BAR_HEIGHT, useCommunityHeaderHeight } from './useCommunityHeaderHeight';
import { useNavigateOnce } from './useNavigateOnce';

const MIN_REFRESH_INTERVAL_MS = 500;

export interface CommunityHeaderProps {
  title: string;
  onBack?: () => void;
  onRefresh?: () => void;
  onSettings?: () => void;
  onMore?: () => void;
  /**
   * Whether the AI is generating posts or comments. If so, a press on the refresh button only shows
   * a toast.
   */
  refreshing?: boolean;
  /** Shows the screen's background behind the header. By default, the header has its own. */
  transparent?: boolean;
  /**
   * Lets the header float over the content, and blurs the content behind the header. If this is
   * set, `transparent` has no effect.
   */
  progressiveBlur?: boolean;
  /** Shows the back button as a bare arrow, without a button around it. */
  plain?: boolean;
}

const SIDE_PADDING = 16;
/** The width of a button with the gap beside it. */
const BUTTON_SPACE = 50;

/**
 * Returns the `onPress` handler of the refresh button, which calls `onRefresh`. While the AI is
 * generating posts or comments, the handler shows a toast instead. After a press, it ignores
 * further presses for a moment, because the generation needs some time to start.
 */
function useRefreshHandler(isGenerating: boolean, onRefresh?: () => void): () => void {
  const lastRefreshAt = useRef(-Infinity);
  return () => {
    if (isGenerating) {
      showContentGeneratingToast();
      return;
    }
    const now = performance.now();
    if (now - lastRefreshAt.current < MIN_REFRESH_INTERVAL_MS) return;
    lastRefreshAt.current = now;
    onRefresh?.();
  };
}

interface BackButtonProps {
  /** Whether to show only the arrow, without a button around it. */
  isBare: boolean;
  color: string;
  onPress: () => void;
}

function BackButton({ isBare, color, onPress }: BackButtonProps) {
  const { t } = useTranslation();
  const props = {
    accessibilityLabel: t('返回'),
    onPress,
    children: <CommunityBackIcon color={color} />,
  };
  return isBare ? (
    <Pressable role="button" hitSlop={8} className="touch-target" {...props} />
  ) : (
    <CommunityHeaderButton {...props} />
  );
}

export function CommunityHeader({
  title,
  onBack = goBackOrToTabs,
  onRefresh,
  onSettings,
  onMore,
  refreshing = false,
  transparent = false,
  progressiveBlur = false,
  plain = false,
}: CommunityHeaderProps) {
  const { t } = useTranslation();
  const color = rgbToHex(useTheme().colors.text);
  const height = useCommunityHeaderHeight();
  const refresh = useRefreshHandler(refreshing, onRefresh);
  const navigateOnce = useNavigateOnce();
  const hasSolidBackground = !transparent && !progressiveBlur;
  const rightButtonCount = [onRefresh, onSettings, onMore].filter(Boolean).length;
  // Leave the same space on both sides, so that the title stays centred. There is always one button
  // on the left.
  const titleInset = SIDE_PADDING + BUTTON_SPACE * Math.max(1, rightButtonCount);

  return (
    <View
      pointerEvents="box-none"
      className={cn(
        'z-10 justify-end',
        progressiveBlur && 'absolute inset-x-0 top-0',
        hasSolidBackground && 'bg-surface dark:bg-black',
      )}
      style={{ height }}
    >
      {progressiveBlur ? <ProgressiveBlurBackdrop height={height} /> : null}
      <View
        pointerEvents="box-none"
        className="flex-row items-center justify-between"
        style={{ height: HEADER_BAR_HEIGHT, paddingHorizontal: SIDE_PADDING }}
      >
        <BackButton isBare={plain} color={color} onPress={onBack} />
        <View
          pointerEvents="none"
          className="absolute inset-y-0 justify-center"
          style={{ left: titleInset, right: titleInset }}
        >
          <FittedText
            role="heading"
            minimumFontScale={0.75}
            className="text-center text-[18px] font-semibold leading-[26px] text-text"
          >
            {title}
          </FittedText>
        </View>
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
      </View>
    </View>
  );
}
