import type { TFunction } from 'i18next';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import { openMoneyTransferDetails } from '@/economy';
import { parseMessageContent, type LocalMessage } from '@/model';
import { PendingSvg, ReceiveSvg, RejectSvg } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';
import { useThemeContext } from '@/ui/theme';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { EmbeddedReadReceiptTag } from '../receipt/readReceipts';
import { useReadReceiptLabelProps } from '../receipt/useReadReceiptLabelProps';
import { PressableCard } from './PressableCard';
import { getMaxMoneyCardLines, moneyCardStyles } from './moneyCardStyles';

interface TransferMessageProps {
  message: LocalMessage;
  /**
   * Id of the role that pays or receives the money. If undefined, a press on the card does nothing.
   */
  contactId?: string;
  isUserMessage?: boolean;
}

const PENDING_COLOR = '#FA9D3B';
const SETTLED_COLORS = { light: '#FDD8B1', dark: 'rgba(250, 157, 59, 0.55)' };
const WHITE = '#ffffff';
/** The text colour on a pale card, on which white text would be unreadable. */
const DARK_TEXT_COLOR = '#7A3B00';

interface TransferDetails {
  status?: string;
  note?: string;
  hasUserPaid: boolean;
  /**
   * Whether this message comes from the person who has paid. False if the message is the
   * recipient's response to the transfer.
   */
  hasAuthorPaid: boolean;
}

/**
 * Returns the icon and the text for the status of a transfer. If the status is unknown, the text is
 * empty.
 */
function getTransferStatusIconAndText(
  { status, note, hasUserPaid, hasAuthorPaid }: TransferDetails,
  t: TFunction,
): { Glyph?: typeof PendingSvg; text: string } {
  switch (status) {
    case 'pending':
      return { Glyph: PendingSvg, text: note || t(hasUserPaid ? '你发起了一笔转账' : '请收款') };
    case 'received':
      return { Glyph: ReceiveSvg, text: t(hasAuthorPaid ? '已被接收' : '已收款') };
    case 'rejected':
      return { Glyph: RejectSvg, text: t(hasAuthorPaid ? '已被退还' : '已退还') };
    default:
      return { text: '' };
  }
}

/**
 * A transfer between the user and a role. The money is not real: it only exists in the role-play.
 */
export function TransferMessage({
  message,
  contactId,
  isUserMessage = true,
}: TransferMessageProps) {
  const { t } = useTranslation();
  const { colorScheme } = useThemeContext();
  const { id, uid2 } = useProfile().profile;
  const receiptTagProps = useReadReceiptLabelProps();
  const action = parseMessageContent(message.content);
  if (action.type !== 'transfer') return null;

  const { amount, note, status, transferRoleId: payerId } = action;
  const hasUserPaid = Boolean(payerId) && (payerId === id || payerId === uid2);
  const hasAuthorPaid = isUserMessage ? hasUserPaid : Boolean(payerId) && payerId === contactId;
  const { Glyph, text } = getTransferStatusIconAndText(
    { status, note, hasUserPaid, hasAuthorPaid },
    t,
  );
  const isPending = status === 'pending';
  const isPale = !isPending && colorScheme === 'light';
  const textColor = isPale ? DARK_TEXT_COLOR : WHITE;
  const formattedAmount = (amount / 100).toFixed(2);
  return (
    <PressableCard
      label={[t('转账'), formattedAmount, text].join(' ')}
      style={[
        moneyCardStyles.card,
        isUserMessage ? styles.userCorner : styles.roleCorner,
        { backgroundColor: isPending ? PENDING_COLOR : SETTLED_COLORS[colorScheme] },
      ]}
      onPress={
        isPending && contactId ? () => openMoneyTransferDetails(message, contactId) : undefined
      }
    >
      <View style={!isPending && colorScheme === 'dark' && styles.dimmed}>
        <View className="min-h-[42px] flex-row items-center gap-2.5">
          <View className="h-[34px] w-[34px]">{Glyph ? <Glyph color={textColor} /> : null}</View>
          <View className="min-w-0 flex-1">
            <ThemedText type="xl" numberOfLines={1} color={textColor} className="font-bold">
              {formattedAmount}
            </ThemedText>
            {text ? (
              <ThemedText
                type="sm"
                numberOfLines={getMaxMoneyCardLines()}
                color={textColor}
                style={styles.statusText}
              >
                {text}
              </ThemedText>
            ) : null}
          </View>
        </View>
        <View style={[moneyCardStyles.line, isPale && styles.paleLine]} />
        <View className="flex-row items-center justify-between pb-2 pt-1.5">
          <ThemedText type="sm" color={textColor}>
            {t('转账')}
          </ThemedText>
          <EmbeddedReadReceiptTag
            {...receiptTagProps}
            sender={isUserMessage ? 'user' : 'role'}
            color={textColor}
          />
        </View>
      </View>
    </PressableCard>
  );
}

const styles = StyleSheet.create({
  userCorner: { borderTopRightRadius: 0 },
  roleCorner: { borderTopLeftRadius: 0 },
  dimmed: { opacity: 0.65 },
  statusText: { lineHeight: scaleFontSizeInBrowsers(16) },
  paleLine: { backgroundColor: 'rgba(255, 255, 255, 0.75)' },
});
