import { Text, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { PendingSvg, ReceiveSvg, RejectSvg } from '@/ui/icons';
import { cn, isIos } from '@/core/app';
import {
  getTransferTime,
  type ChatTransferRecord,
  type MoneyTransferStatus,
} from '../content/transferRecords';
import type { ChatParticipant } from '../data/useChatParticipants';
import { ExpiredTransferIcon } from '../rows/searchIcons';
import { useSearchScreenColors } from '../rows/useSearchScreenColors';
import {
  GiftOrTransferNote,
  GiftOrTransferRow,
  type SelectableRowProps,
} from './GiftOrTransferRow';

const STATUS_LABELS_AND_ICONS: Record<
  MoneyTransferStatus,
  { label: string; glyph: React.ReactNode }
> = {
  pending: { label: '待接收', glyph: <PendingSvg size={32} /> },
  received: { label: '已被接收', glyph: <ReceiveSvg size={32} /> },
  rejected: { label: '已被退还', glyph: <RejectSvg size={32} /> },
  expired: { label: '已过期', glyph: <ExpiredTransferIcon size={30} /> },
};

/** A shadow that makes white icons visible on a pale background. */
const ICON_GLOW: ViewStyle = isIos
  ? {
      shadowColor: '#e28220',
      shadowOpacity: 0.9,
      shadowRadius: 1.5,
      shadowOffset: { width: 0, height: 0 },
    }
  : { filter: 'drop-shadow(0px 0px 1.5px rgba(226, 130, 32, 0.9))' };

interface TransferResultRowProps extends SelectableRowProps {
  record: ChatTransferRecord;
  payer: ChatParticipant;
}

export function TransferResultRow({ record, payer, ...row }: TransferResultRowProps) {
  const { t } = useTranslation();
  const { isLight } = useSearchScreenColors();
  const { amount, note, status } = record.action;
  const { label, glyph: icon } = STATUS_LABELS_AND_ICONS[status];
  const isPending = status === 'pending';
  return (
    <GiftOrTransferRow {...row} giver={payer} title={payer.name} time={getTransferTime(record)}>
      <View
        className={cn(
          'h-12 w-12 items-center justify-center rounded-[14px]',
          isPending ? 'bg-transfer' : 'bg-transfer/40',
        )}
      >
        <View style={isPending ? undefined : isLight ? ICON_GLOW : { opacity: 0.72 }}>{icon}</View>
      </View>
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center justify-between gap-3">
          <Text numberOfLines={1} className="shrink text-[20px] font-bold leading-6 text-transfer">
            {(amount / 100).toFixed(2)}
          </Text>
          <Text
            className={cn('text-[12px] leading-4', isPending ? 'text-transfer' : 'text-text/70')}
          >
            {t(label)}
          </Text>
        </View>
        <GiftOrTransferNote text={note} />
      </View>
    </GiftOrTransferRow>
  );
}
