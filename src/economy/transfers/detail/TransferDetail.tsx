import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { formatTime } from '@/core/i18n/formatTime';
import { useProfile } from '@/core/profile';
import { isCurrentUserId } from '@/core/profile/storedIds';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import { TransferDetailSvg } from '@/ui/icons';
import { LoadingState, Navbar, PageTopGradient, ThemedText } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { TransferDecisionButtons } from './TransferDecisionButtons';
import { TransferDetailRow } from './TransferDetailRow';
import type { TransferInChat } from './useAcceptOrReturnMoneyTransfer';
import { useTransferMessage } from './useTransferMessage';

function useTrackTransferPageView({ id, name }: Contact, amount: number, isToUser: boolean): void {
  useFocusEffect(
    useCallback(() => {
      if (!name) return undefined;
      const page = { id, title: name, type: 'ROLE' };
      return sensorTrack.enterPage('/transfer/detail', page, {
        content_info: { source: isToUser ? 'role' : 'user' },
        content_add_info: { content: String(amount), type: 'TRANSFER' },
      });
    }, [id, name, amount, isToUser]),
  );
}

/** The screen of a money transfer between the user and a role (an AI character). */
export function TransferDetail() {
  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <Navbar transparent />
      <TransferLoader />
    </View>
  );
}

function TransferLoader() {
  const { t } = useTranslation();
  const { contactId = '', messageId = '' } = useRouteParams<{
    contactId: string;
    messageId: string;
  }>();
  const { contact } = useContact(contactId);
  const result = useTransferMessage(messageId, contact);
  if (result.kind === 'loading') return <LoadingState />;
  if (result.kind === 'missing') return <ErrorText text={t('转账信息不存在')} />;
  if (!contact) return <ErrorText text={t('该角色已删除')} />;
  return <LoadedTransfer contact={contact} message={result.message} transfer={result.transfer} />;
}

const ErrorText = ({ text }: { text: string }) => (
  <View className="flex-1 items-center justify-center px-6 pb-20">
    <ThemedText className="text-center text-text/70">{text}</ThemedText>
  </View>
);

/** Shows a transfer. If the user is the receiver, the user can accept or return the money. */
function LoadedTransfer({ contact, message, transfer }: TransferInChat) {
  const { t } = useTranslation();
  const { id, uid2 } = useProfile().profile;
  const isToUser = isCurrentUserId(transfer.receiverRoleId, id, uid2);
  const { status = 'pending' } = transfer;
  useTrackTransferPageView(contact, transfer.amount, isToUser);

  const titles = isToUser
    ? { pending: t('待你收款'), received: t('已收款'), rejected: t('已退还') }
    : {
        pending: t('待{{name}}收款', { name: contact.name || t('对方') }),
        received: t('已被接收'),
        rejected: t('已被退还'),
      };
  return (
    <>
      <ScrollView className="flex-1" contentContainerClassName="items-center px-6 pb-8 pt-10">
        <TransferDetailSvg />
        <ThemedText role="heading" type="lg" className="mt-5 text-center">
          {titles[status]}
        </ThemedText>
        <FittedText
          className="mt-2 text-text [font-size:48px] [line-height:60px]"
          style={{ fontFamily: 'Quicksand' }}
        >
          {(transfer.amount / 100).toFixed(2)}
        </FittedText>
        <View className="mt-8 w-full gap-4 border-t border-text/10 pt-6">
          {transfer.note ? <TransferDetailRow label={t('转账说明')} value={transfer.note} /> : null}
          <TransferDetailRow
            label={t('转账时间')}
            value={
              transfer.transferTime
                ? formatTime(transfer.transferTime, t('YYYY年M月D日 HH:mm:ss'))
                : '--'
            }
          />
        </View>
      </ScrollView>
      {isToUser && status === 'pending' ? (
        <TransferDecisionButtons contact={contact} message={message} transfer={transfer} />
      ) : null}
    </>
  );
}
