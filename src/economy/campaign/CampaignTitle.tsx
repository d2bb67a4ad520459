import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { MidAutumnHelp } from '@/ui/icons';
import { Button, useAppWidth } from '@/ui/kit';
import { useTitleEndPosition } from './useTitleEndPosition';

const MAX_TITLE_WIDTH = 200;
/** The width of everything beside the title: the margins and the last day's reward. */
const REWARD_AND_MARGINS_WIDTH = 189;
const HELP_ICON_SIZE = 14;
/** The size of the button's touch target, which is larger than its icon. */
const TOUCH_TARGET_SIZE = 44;

/** Shows the name of the campaign, followed by a button that opens the rules. */
export function CampaignTitle({ onPressHelp }: { onPressHelp: () => void }) {
  const { t } = useTranslation();
  // On narrow phones, place the title above the rewards. Beside them, it would need a second line,
  // which would overlap the rewards.
  const isAboveRewards = useAppWidth() < MAX_TITLE_WIDTH + REWARD_AND_MARGINS_WIDTH;
  const { line, textProps } = useTitleEndPosition();
  return (
    <View
      className={cn('absolute left-6 z-10', isAboveRewards ? 'top-1' : 'top-2.5')}
      style={{ maxWidth: isAboveRewards ? undefined : MAX_TITLE_WIDTH }}
    >
      <Text
        {...textProps}
        role="heading"
        numberOfLines={isAboveRewards ? 1 : 2}
        allowFontScaling={false}
        className="[font-size:14px] font-bold [line-height:18px] text-[#8B5F50]"
      >
        {t('中秋打卡拿好礼！').replace(/[!！]+$/, '')}
      </Text>
      {line ? (
        <Button
          accessibilityLabel={t('活动规则')}
          className="absolute rounded-full"
          style={{
            width: TOUCH_TARGET_SIZE,
            height: TOUCH_TARGET_SIZE,
            left: line.x + line.width + 2 + HELP_ICON_SIZE / 2 - TOUCH_TARGET_SIZE / 2,
            top: line.y + line.height / 2 - 1 - TOUCH_TARGET_SIZE / 2,
          }}
          onPress={onPressHelp}
        >
          <MidAutumnHelp size={HELP_ICON_SIZE} />
        </Button>
      ) : null}
    </View>
  );
}
