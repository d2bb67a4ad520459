import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { goBackOrToTabs, ProgressiveBlurBackdrop } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { rgbToHex, useTheme } from '@/ui/theme';
import { CommunityHeaderActions, type CommunityHeaderActionsProps } from './CommunityHeaderActions';
import { CommunityHeaderButton } from './CommunityHeaderButton';
import { CommunityBackIcon } from './communityIcons';
import { HEADER_BAR_HEIGHT, useCommunityHeaderHeight } from './useCommunityHeaderHeight';

/**
 * By default, the header has a solid background. `transparent` shows the screen's background
 * instead. `progressiveBlur` lets the header float over the content, and blurs the content behind
 * the header.
 */
type HeaderBackgroundProps =
  | { transparent?: boolean; progressiveBlur?: false }
  | { transparent?: false; progressiveBlur?: boolean };

export type CommunityHeaderProps = CommunityHeaderActionsProps &
  HeaderBackgroundProps & {
    title: string;
    onBack?: () => void;
    /** Shows the back button as a bare arrow, without a button around it. */
    plain?: boolean;
  };

const SIDE_PADDING = 16;
/** The width of a button with the gap beside it. */
const BUTTON_SPACE = 50;

export function CommunityHeader({
  title,
  onBack = goBackOrToTabs,
  plain = false,
  transparent = false,
  progressiveBlur = false,
  ...actions
}: CommunityHeaderProps) {
  const { t } = useTranslation();
  const color = rgbToHex(useTheme().colors.text);
  const height = useCommunityHeaderHeight();
  const hasSolidBackground = !transparent && !progressiveBlur;
  const backButton = {
    accessibilityLabel: t('返回'),
    onPress: onBack,
    children: <CommunityBackIcon color={color} />,
  };
  const { onRefresh, onSettings, onMore } = actions;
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
        {plain ? (
          <Pressable role="button" hitSlop={8} className="touch-target" {...backButton} />
        ) : (
          <CommunityHeaderButton {...backButton} />
        )}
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
        <CommunityHeaderActions color={color} {...actions} />
      </View>
    </View>
  );
}
