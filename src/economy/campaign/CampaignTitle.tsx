import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { MidAutumnHelp } from '@/ui/icons';
import { Button, useColumnWidth } from '@/ui/kit';
import { useLastLine } from './useLastLine';

const WIDEST = 200;
/** On narrow phones the last day's reward and the margins leave no more. */
const BESIDE = 189;
const ICON = 14;
/** What can be pressed is larger than what is seen. */
const TARGET = 44;

/** The campaign's name, and after its last word the way to the rules. */
export function CampaignTitle({ onPressHelp }: { onPressHelp: () => void }) {
  const { t } = useTranslation();
  const width = useColumnWidth();
  const { line, textProps } = useLastLine();
  return (
    <View
      className="absolute left-6 top-2.5 z-10"
      style={{ maxWidth: Math.min(WIDEST, width - BESIDE) }}
    >
      <Text
        {...textProps}
        role="heading"
        numberOfLines={2}
        allowFontScaling={false}
        className="text-[14px] font-bold leading-[18px] text-[#8B5F50]"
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
