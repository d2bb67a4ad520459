import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { MidAutumnHelp } from '@/ui/icons';
import { Button, useColumnWidth } from '@/ui/kit';
import { useLastLine } from './useLastLine';

const WIDEST = 200;
/** The width of the margins and of the last day's reward, which stands beside the title. */
const BESIDE = 189;
const ICON = 14;
/** The size of the touch target, which is larger than the icon. */
const TARGET = 44;

/** Shows the name of the campaign, followed by a button that opens the rules. */
export function CampaignTitle({ onPressHelp }: { onPressHelp: () => void }) {
  const { t } = useTranslation();
  // On narrow phones, place the title above the rewards, because its second line would overlap
  // them.
  const isAbove = useColumnWidth() < WIDEST + BESIDE;
  const { line, textProps } = useLastLine();
  return (
    <View
      className={cn('absolute left-6 z-10', isAbove ? 'top-1' : 'top-2.5')}
      style={{ maxWidth: isAbove ? undefined : WIDEST }}
    >
      <Text
        {...textProps}
        role="heading"
        numberOfLines={isAbove ? 1 : 2}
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
            width: TARGET,
            height: TARGET,
            left: line.x + line.width + 2 + ICON / 2 - TARGET / 2,
            top: line.y + line.height / 2 - 1 - TARGET / 2,
          }}
          onPress={onPressHelp}
        >
          <MidAutumnHelp size={ICON} />
        </Button>
      ) : null}
    </View>
  );
}
