import { StyleSheet, View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import type { FavoriteItem } from '@/model';
import { PendingSvg, ReceiveSvg, RejectSvg } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { parseFavoritedMoneyTransfer } from './parseFavoritedMoneyTransfer';

const STATUS_ICONS = { pending: PendingSvg, received: ReceiveSvg, rejected: RejectSvg };
const WHITE = '#ffffff';

/** A transfer in the user's favourites. The money is not real, but part of the role-play. */
export function TransferCard({ item }: { item: FavoriteItem }) {
  const { t } = useTranslation();
  const { amount, status, note, hasSenderPaid } = parseFavoritedMoneyTransfer(
    item,
    useProfile().profile,
  );
  const StatusIcon = STATUS_ICONS[status];
  return (
    <View
      className={cn(
        'min-h-[90px] w-[220px] max-w-full rounded-2xl bg-transfer pl-[3px] pr-4 pt-[5px]',
        item.role === 'user' ? 'rounded-tr-none' : 'rounded-tl-none',
      )}
    >
      <View className="min-h-[54px] flex-row items-center gap-0.5">
        <View className="h-14 w-14 items-center justify-center">
          <StatusIcon size={34} />
        </View>
        <View className="min-w-0 flex-1">
          <ThemedText type="subtitle" numberOfLines={1} color={WHITE}>
            {amount}
          </ThemedText>
          <ThemedText type="sm" numberOfLines={1} color={WHITE} style={styles.label}>
            {note || t(hasSenderPaid ? '你发起了一笔转账' : '请收款')}
          </ThemedText>
        </View>
      </View>
      <View className="ml-[11px] border-white/20 pb-[9px] pt-[7px]" style={styles.foot}>
        <ThemedText type="sm" color={WHITE}>
          {t('转账')}
        </ThemedText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  label: { lineHeight: scaleFontSizeInBrowsers(16) },
  foot: { borderTopWidth: StyleSheet.hairlineWidth },
});
