import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import { openTransfer } from '@/economy';
import { parseMessageContent, type LocalMessage } from '@/model';
import { ThemedText } from '@/ui/kit';
import { useThemeContext } from '@/ui/theme';
import { textSize } from '@/ui/theme/textSize';
import { EmbeddedReadReceiptTag } from '../receipt/readReceipts';
import { useReceiptFacts } from '../receipt/useReceiptFacts';
import { CardPress } from './CardPress';
import { getTransferConfig } from './getTransferConfig';
import { getCardLines, moneyCard } from './moneyCard';

interface TransferMessageProps {
  message: LocalMessage;
  /** The role of a 1:1 chat. */
  contactId?: string;
  isUserMessage?: boolean;
}

const OPEN = '#FA9D3B';
const SETTLED = { light: '#FDD8B1', dark: 'rgba(250, 157, 59, 0.55)' };
const WHITE = '#ffffff';
/** On the pale card white could not be read. */
const BROWN = '#7A3B00';

/** Story money that changes hands. */
export function TransferMessage({
  message,
  contactId,
  isUserMessage = true,
}: TransferMessageProps) {
  const { t } = useTranslation();
  const { colorScheme } = useThemeContext();
  const { id, uid2 } = useProfile().profile;
  const facts = useReceiptFacts();
  const action = parseMessageContent(message.content);
  if (action.type !== 'transfer') return null;

  const { amount, note, status, transferRoleId: payer } = action;
  const hasUserPaid = Boolean(payer) && (payer === id || payer === uid2);
  const hasAuthorPaid = isUserMessage ? hasUserPaid : Boolean(payer) && payer === contactId;
  const { Glyph, text } = getTransferConfig({ status, note, hasUserPaid, hasAuthorPaid }, t);
  const isOpen = status === 'pending';
  const isPale = !isOpen && colorScheme === 'light';
  const ink = isPale ? BROWN : WHITE;
  const sum = (amount / 100).toFixed(2);
  return (
    <CardPress
      label={[t('转账'), sum, text].join(' ')}
      style={[
        moneyCard.card,
        isUserMessage ? styles.ofUser : styles.ofRole,
        { backgroundColor: isOpen ? OPEN : SETTLED[colorScheme] },
      ]}
      onPress={isOpen && contactId ? () => openTransfer(message, contactId) : undefined}
    >
      <View style={!isOpen && colorScheme === 'dark' && styles.dimmed}>
        <View className="min-h-[42px] flex-row items-center gap-2.5">
          <View className="h-[34px] w-[34px]">{Glyph ? <Glyph color={ink} /> : null}</View>
          <View className="min-w-0 flex-1">
            <ThemedText type="xl" numberOfLines={1} color={ink} className="font-bold">
              {sum}
            </ThemedText>
            {text ? (
              <ThemedText type="sm" numberOfLines={getCardLines()} color={ink} style={styles.words}>
                {text}
              </ThemedText>
            ) : null}
          </View>
        </View>
        <View style={[moneyCard.line, isPale && styles.paleLine]} />
        <View className="flex-row items-center justify-between pb-2 pt-1.5">
          <ThemedText type="sm" color={ink}>
            {t('转账')}
          </ThemedText>
          <EmbeddedReadReceiptTag {...facts} sender={isUserMessage ? 'user' : 'role'} color={ink} />
        </View>
      </View>
    </CardPress>
  );
}

const styles = StyleSheet.create({
  ofUser: { borderTopRightRadius: 0 },
  ofRole: { borderTopLeftRadius: 0 },
  dimmed: { opacity: 0.65 },
  words: { lineHeight: textSize(16) },
  paleLine: { backgroundColor: 'rgba(255, 255, 255, 0.75)' },
});
