/*
 * Shows the dates, the rules and a table of the rewards in a dialog. The dialog has no state of
 * its own: the parent opens it through `visible`, and the backdrop, the close button and the
 * modal's own request to close all call `onClose`. The dates arrive as finished text, while the
 * table and the number of days in the rules come from the campaign's data.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { cn } from '@/core/app';
import type { CampaignDayReward, CampaignRewardItem } from '@/core/campaigns';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { TopicModalCloseIcon } from '@/ui/icons';
import {
  Button,
  DIALOG_CARD_CLASS,
  DIALOG_PADDING_CLASS,
  OverlayModal,
  ThemedText,
  Toaster,
} from '@/ui/kit';
import { DimmedLayer } from '@/ui/kit/overlay/DimmedLayer';
import { rgbToHex, useTheme } from '@/ui/theme';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { RewardTableCell } from './RewardTableCell';

/**
 * Each row of the table is laid out on its own and does not know the widths in the other rows. The
 * header and the rows of the days must share this width, or the divider between the columns would
 * not line up.
 */
const DAY_COLUMN_WIDTH = scaleFontSizeInBrowsers(70);

/**
 * The keys must match the values of `colorScheme`, which selects the entry.
 */
const REWARD_TABLE_COLORS = {
  light: { line: '#F0E3D5', header: '#8B5F50' },
  dark: { line: '#474747', header: '#FFD9A8' },
};

interface FreeMidAutumnHelpModalProps {
  visible: boolean;
  onClose: () => void;
  timeRange: string;
  rewards: CampaignDayReward[];
  /**
   * The number of days in the rule about the chat bubble: with 3, the rule promises the bubble
   * after 3 days of check-ins.
   */
  totalRewardDays: number;
}

export function FreeMidAutumnHelpModal({
  visible,
  onClose,
  timeRange,
  rewards,
  totalRewardDays,
}: FreeMidAutumnHelpModalProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const { line, header } = REWARD_TABLE_COLORS[colorScheme];

  // An item of type 'pirra' with an amount of 100 becomes "100 Pirra". If the amount is missing or
  // 0, the item gets the general word for a reward, as does an item of an unknown type. A chat
  // bubble is named without its amount.
  const getItemName = ({ type, amount }: CampaignRewardItem) => {
    if (type === 'pirra' && amount) return `${amount} Pirra`;
    return t(type === 'chat_bubble' ? '消息气泡' : '奖励');
  };
  // The text of a rule is also the React key of its line, so no two rules may have the same text.
  const rules = [
    t('活动期间，每日首次打卡可领取当日奖励。'),
    t('累计打卡 {{count}} 天，可获得中秋活动限定聊天气泡，此聊天气泡永久有效。', {
      count: totalRewardDays,
    }),
    t('打卡日期不需连续，每个账号仅可参加一次活动。'),
  ];

  // In the table, the items of a day are joined, for example "100 Pirra + " and the name of the
  // chat bubble. A day with missing or empty `items` gives an empty string, which `||` replaces
  // with the general word for a reward. The close button is outside the ScrollView, so it stays in
  // place while the rules scroll, and the first heading has padding on the right to leave room for
  // it.
  return (
    <OverlayModal visible={visible} aria-label={t('活动规则')} onRequestClose={onClose}>
      <DimmedLayer
        backdropClassName="bg-black/50"
        onPressBackdrop={onClose}
        className={DIALOG_PADDING_CLASS}
      >
        <View className={cn(DIALOG_CARD_CLASS, 'bg-surface pt-6')}>
          <ScrollView className="grow-0" contentContainerClassName="gap-2 px-5 pb-6">
            <ThemedText role="heading" className="pr-8 font-semibold">
              {t('活动时间')}
            </ThemedText>
            <ThemedText type="comment">{timeRange}</ThemedText>
            <ThemedText role="heading" className="mt-2 font-semibold">
              {t('活动规则')}
            </ThemedText>
            {rules.map((rule) => (
              <View key={rule} className="flex-row gap-1.5">
                <ThemedText type="comment">•</ThemedText>
                <ThemedText type="comment" className="shrink">
                  {rule}
                </ThemedText>
              </View>
            ))}
            <View className="mt-2 overflow-hidden rounded-lg border" style={{ borderColor: line }}>
              <View className="flex-row">
                <RewardTableCell
                  isHeader
                  width={DAY_COLUMN_WIDTH}
                  dividerColor={line}
                  color={header}
                >
                  {t('打卡天数')}
                </RewardTableCell>
                <RewardTableCell isHeader color={header}>
                  {t('奖励')}
                </RewardTableCell>
              </View>
              {rewards.map(({ day, items = [] }) => (
                <View
                  key={day}
                  className="flex-row"
                  style={{ borderTopWidth: 1, borderTopColor: line }}
                >
                  <RewardTableCell width={DAY_COLUMN_WIDTH} dividerColor={line}>
                    {t('第 {{day}} 天', { day })}
                  </RewardTableCell>
                  <RewardTableCell>
                    {items.map(getItemName).join(' + ') || t('奖励')}
                  </RewardTableCell>
                </View>
              ))}
            </View>
          </ScrollView>
          <Button
            accessibilityLabel={t('关闭')}
            className="absolute right-2 top-2 h-11 w-11 rounded-full"
            onPress={onClose}
          >
            <TopicModalCloseIcon width={22} height={22} color={rgbToHex(colors.textMuted)} />
          </Button>
        </View>
      </DimmedLayer>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </OverlayModal>
  );
}
